using System.Diagnostics;
using Fablet.Fuzz;
using Fablet.ProtocolTests;
using MessagePack;
using Server.Models;
using Server.Models.Request;
using Server.Models.Response;

// "dotnet run -c Release --project tools/Fuzz -- 60" damages records of every type for a minute and reads them.
// A second number repeats the run that began with it. Ends with 1 at the first finding.
const long MemoryPerByte = 400;
const long SpareMemory = 1 << 20;
const int LongestMilliseconds = 500;

var seconds = args.Length > 0 ? int.Parse(args[0]) : 60;
var seed = args.Length > 1 ? int.Parse(args[1]) : Environment.TickCount;
var damage = new Damage(new Random(seed));
MessagePackInitialize.Initialize();

var samples = Sample.Records.Select(type => (Type: type, Bytes: MessagePackSerializer.Serialize(type, Sample.Of(type))))
    .Concat(Sample.Records.Where(type => type.IsSubclassOf(typeof(RequestModelBase)))
        .Select(type => (typeof(RequestModel), new RequestModel { CommonData = new(), Data = (RequestModelBase)Sample.Of(type)! }.GetRawBytes())))
    .Concat(Sample.Records.Where(type => type.IsSubclassOf(typeof(ResponseModelBase)))
        .Select(type => (typeof(ResponseModel), MessagePackSerializer.Serialize(new ResponseModel { Data = (ResponseModelBase)Sample.Of(type)! }))))
    .ToList();

// The first read of a type compiles its formatter, which is neither quick nor small.
foreach (var (type, bytes) in samples)
    MessagePackSerializer.Deserialize(type, bytes);

long read = 0, refused = 0;
for (var run = Stopwatch.StartNew(); run.Elapsed.TotalSeconds < seconds;)
{
    var (type, bytes) = samples[(int)((read + refused) % samples.Count)];
    var input = damage.Apply(bytes);
    var memory = GC.GetAllocatedBytesForCurrentThread();
    var start = Stopwatch.GetTimestamp();
    string? finding = null;
    try
    {
        var record = MessagePackSerializer.Deserialize(type, input);
        read++;
        finding = Excess(input.Length, memory, start);

        // What was once read must be read the same way again.
        var sent = MessagePackSerializer.Serialize(type, record);
        if (!sent.AsSpan().SequenceEqual(MessagePackSerializer.Serialize(type, MessagePackSerializer.Deserialize(type, sent))))
            finding ??= "changes when it is sent on";
    }
    catch (MessagePackSerializationException)
    {
        refused++;
        finding ??= Excess(input.Length, memory, start);
    }
    catch (Exception error)
    {
        finding = $"fails with {error.GetType().Name}: {error.Message}";
    }

    if (finding is not null)
    {
        Console.WriteLine($"{type.Name} {finding} (seed {seed})\n{Convert.ToHexString(input)}");
        return 1;
    }
}

Console.WriteLine($"Nothing found: {read} damaged records read, {refused} refused (seed {seed}).");
return 0;

static string? Excess(int length, long memory, long start)
{
    var taken = GC.GetAllocatedBytesForCurrentThread() - memory;
    var time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    return taken > SpareMemory + length * MemoryPerByte ? $"takes {taken} bytes of memory"
        : time > LongestMilliseconds ? $"takes {time:0} ms"
        : null;
}
