using System.Buffers;
using System.Collections.Concurrent;
using System.Globalization;
using System.Text.Json;

namespace Quorvel.Analytics;

/// <summary>
/// Stands where the services around the game would listen: each call becomes a line of JSON in a file beside the logs, written by a worker.
/// The file stays on this machine, and is begun anew when it has grown long.
/// </summary>
internal static class ServiceJournal
{
    private const int LongestFile = 4 << 20;

    /// <summary>What players typed, and what others could use in their name, is for the service alone: this file gets only a mark.</summary>
    private static readonly HashSet<string> Private =
    [
        "EmailGet.str1", "Feedback.str2", "GiftCodeConfirm.str0", "GiftCodeVerify.str0", "RewardGet.str0", "FirebaseMessageToken.str0", "DeferredPayment.str1",
        "InputNameStart.str0", "InputNameStart.str1", "InputNameConfirm.str0", "InputNameConfirm.str1",
        "SuggestSubmit.str2", "SuggestSubmit.str3", "SuggestSubmit.str4", "SuggestSubmit.str5", "SuggestSubmit.str6",
        "profile.email", "profile.facebookID", "profile.googleid", "profile.iTunesid", "profile.advertise_id",
    ];

    private static readonly ConcurrentQueue<Line> Waiting = new();
    private static readonly Lock FileLock = new();
    private static int isWriting;
    private static bool isOpen;

    static ServiceJournal() => SimpleSingletons.Add(End);

    public static string FilePath => Path.Combine(Storage.PersistentFolder, "Logs", "services.jsonl");

    /// <param name="name">Of the event, else empty.</param>
    /// <param name="values">Not changed any more from now on.</param>
    public static void Write(string service, string call, string name = "", IEnumerable<KeyValuePair<string, object?>>? values = null)
    {
        if (!isOpen)
        {
            isOpen = true;
            GameLoop.Closed += Flush;
        }
        Waiting.Enqueue(new Line(DateTime.UtcNow, service, call, name, values ?? []));
        if (Interlocked.Exchange(ref isWriting, 1) == 0)
            Task.Run(Flush);
    }

    /// <summary>When it returns, all that was told before stands in the file.</summary>
    public static void Flush()
    {
        lock (FileLock)
        {
            Interlocked.Exchange(ref isWriting, 0);
            if (Waiting.IsEmpty)
                return;
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(FilePath)!);
                using var file = new FileStream(FilePath, FileMode.Append, FileAccess.Write, FileShare.ReadWrite);
                if (file.Length > LongestFile)
                    file.SetLength(0);
                var text = new ArrayBufferWriter<byte>();
                while (Waiting.TryDequeue(out var line))
                    Write(line, text);
                file.Write(text.WrittenSpan);
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                // A full disk or a folder that was just wiped. Nobody plays worse without these lines.
                Waiting.Clear();
            }
        }
    }

    public static void Delete()
    {
        Flush();
        if (File.Exists(FilePath))
            File.Delete(FilePath);
    }

    private static void Write(Line line, ArrayBufferWriter<byte> text)
    {
        using (var json = new Utf8JsonWriter(text))
        {
            json.WriteStartObject();
            json.WriteString("time", line.Time.ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'", CultureInfo.InvariantCulture));
            json.WriteString("service", line.Service);
            json.WriteString("call", line.Call);
            if (line.Name.Length > 0)
                json.WriteString("name", line.Name);
            json.WriteStartObject("values");
            foreach (var (key, value) in line.Values)
            {
                json.WritePropertyName(key);
                if (value is string { Length: > 0 } && Private.Contains($"{(line.Name.Length > 0 ? line.Name : line.Call)}.{key}"))
                    json.WriteStringValue("(private)");
                else
                    WriteValue(json, value);
            }
            json.WriteEndObject();
            json.WriteEndObject();
        }
        text.Write("\n"u8);
    }

    private static void WriteValue(Utf8JsonWriter json, object? value)
    {
        switch (value)
        {
            case null: json.WriteNullValue(); break;
            case int number: json.WriteNumberValue(number); break;
            case long number: json.WriteNumberValue(number); break;
            case double number when double.IsFinite(number): json.WriteNumberValue(number); break;
            case bool flag: json.WriteBooleanValue(flag); break;
            // By this id the server knows the device.
            default: json.WriteStringValue(Convert.ToString(value, CultureInfo.InvariantCulture)!.Replace(Platform.Current.DeviceId, "device")); break;
        }
    }

    private static void End()
    {
        Flush();
        isOpen = false;
    }

    private sealed record Line(DateTime Time, string Service, string Call, string Name, IEnumerable<KeyValuePair<string, object?>> Values);
}
