using System.Diagnostics.CodeAnalysis;
using System.Text.Json;
using System.Text.Json.Serialization;
using Fablet.Engine;
using Tamberly.Beaconry.Core;
using Tamberly.Beaconry.ServerClient;

namespace Tamberly.Beaconry.FirebaseOrvane;

/// <summary>
/// The messaging service of a machine without one: each JSON file that is laid into its folder is a message. Those that came while the game
/// was closed are delivered when it listens again. Away from the game, the desktop shows a message that has a text; tapping it opens it.
/// </summary>
public sealed class FolderMessagingService(string folder) : IMessagingService, IDisposable
{
    private const string Pattern = "*.json";
    private const string Intent = "push";

    private static readonly TimeSpan TimeToWrite = TimeSpan.FromSeconds(1);

    private readonly Lock gate = new();
    private readonly HashSet<(string Path, DateTime Written)> told = [];
    private readonly Dictionary<string, DeliveredMessage> shown = [];
    private FileSystemWatcher? watcher;
    private Action<DeliveredMessage>? received;
    private int nextNotificationId = 20_001;

    /// <summary>This service renews no token by itself.</summary>
    public event Action<string>? TokenReceived
    {
        add { }
        remove { }
    }

    public event Action<DeliveredMessage>? MessageReceived
    {
        add
        {
            received += value;
            Listen();
        }
        remove
        {
            received -= value;
            if (received is null)
                Dispose();
        }
    }

    public bool TokenRegistrationOnInitEnabled { get; set; }

    private string TokenPath => Path.Combine(folder, "token");

    /// <summary>A file as a tester writes it. It stands for itself, or for the player's tap on its notification.</summary>
    internal sealed record Letter(string? Title, string? Body, Dictionary<string, string>? Data, bool Opened);

    public Task<string> GetTokenAsync() => Task.Run(() =>
    {
        if (File.Exists(TokenPath) && Guid.TryParse(File.ReadAllText(TokenPath), out var known))
            return known.ToString("N");
        var made = Guid.NewGuid().ToString("N");
        SafeFile.Replace(TokenPath, made);
        return made;
    });

    public Task DeleteTokenAsync() => Task.Run(() => File.Delete(TokenPath));

    private void Listen()
    {
        if (watcher is not null)
            return;
        Directory.CreateDirectory(folder);
        watcher = new FileSystemWatcher(folder, Pattern);
        watcher.Created += (_, _) => DeliverAll();
        watcher.Renamed += (_, _) => DeliverAll();
        watcher.Changed += (_, _) => DeliverAll();
        watcher.EnableRaisingEvents = true;
        NotificationCenter.Current.Opened += OnOpened;
        Task.Run(DeliverAll);
    }

    private void DeliverAll()
    {
        lock (gate)
            try
            {
                foreach (var file in new DirectoryInfo(folder).GetFiles(Pattern).OrderBy(static file => file.LastWriteTimeUtc).ThenBy(static file => file.Name))
                    Deliver(file.FullName);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                // Thrown on, it would end the watcher.
                Log.Warning($"[FolderMessagingService] The folder of messages can't be read: {exception.Message}");
            }
    }

    private void Deliver(string path)
    {
        try
        {
            if (JsonSerializer.Deserialize(File.ReadAllBytes(path), LetterFormat.Default.Letter) is not { } letter || received is not { } receivers)
                return;
            var message = new DeliveredMessage(Path.GetFileNameWithoutExtension(path), letter.Title, letter.Body, letter.Data, letter.Opened);
            if (FaultOf(message) is { } fault)
            {
                _ = TellIfLeft(path, File.GetLastWriteTimeUtc(path), fault);
                return;
            }
            receivers(message);
            File.Delete(path);
            if (!letter.Opened)
                MainThread.Post(() => Show(message));
        }
        catch (JsonException fault)
        {
            // Half written perhaps: the rest brings another event.
            _ = TellIfLeft(path, File.GetLastWriteTimeUtc(path), fault.Message);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[FolderMessagingService] A message can't be taken from its folder: {exception.Message}");
        }
    }

    /// <summary>Why the game would pass over the message; null when it can read it.</summary>
    private static string? FaultOf(DeliveredMessage message)
    {
        if (TryRead(message, out _))
            return null;
        try
        {
            PushJson.ParseObject(message.Data?.GetValueOrDefault("bcn_payload") ?? "{}");
            return "A part of it is too long or of the wrong kind.";
        }
        catch (FormatException fault)
        {
            return $"In \"bcn_payload\": {fault.Message}";
        }
    }

    private static bool TryRead(DeliveredMessage message, [NotNullWhen(true)] out PushMessage? read) =>
        FirebaseOrvanePayload.TryNormalize(new FirebaseOrvaneMessage(null, message.Title, message.Body, message.Data, false, false), out read);

    private async Task TellIfLeft(string path, DateTime written, string fault)
    {
        await Task.Delay(TimeToWrite).ConfigureAwait(false);
        lock (gate)
            if (File.Exists(path) && File.GetLastWriteTimeUtc(path) == written && told.Add((path, written)))
                MainThread.Post(() => Log.Error($"[FolderMessagingService] {path} is no message and stays where it is: {fault}"));
    }

    private void Show(DeliveredMessage message)
    {
        var isInFront = GameLoop.HasFocus && !GameLoop.IsPaused;
        if (isInFront || !TryRead(message, out var read) || string.IsNullOrWhiteSpace(read.Title + read.Body))
            return;
        var intent = Intent + message.MessageId;
        shown[intent] = message;
        NotificationCenter.Current.Schedule(
            nextNotificationId++, new DeviceNotification(read.Title ?? "", read.Body ?? "", NotificationCenter.Current.Now, intent));
    }

    private void OnOpened(DeviceNotification notification)
    {
        if (shown.Remove(notification.IntentData, out var message))
            received?.Invoke(message with { NotificationOpened = true });
    }

    public void Dispose()
    {
        watcher?.Dispose();
        if (watcher is not null)
            NotificationCenter.Current.Opened -= OnOpened;
        watcher = null;
    }
}

[JsonSerializable(typeof(FolderMessagingService.Letter))]
[JsonSourceGenerationOptions(PropertyNameCaseInsensitive = true)]
internal sealed partial class LetterFormat : JsonSerializerContext;
