/*
 * Starts and stops the music and sounds of a story. Init reads the command, the name and an
 * optional repeat count; Execute hands the command to the audio manager through PlayAudio and ends
 * at once. In a silent replay nothing is played: LeaveOnScreen sorts out which statements still
 * matter, and PrepareResource plays what must be heard again.
 */
using System.Globalization;

/// <summary>"*PlayMusic calm", "*StopMusic", "*PlaySound door", "*StopSound rain". The story never waits for a sound.</summary>
public sealed class LineAudio : Line
{
    public const int DEFAULT_REPEAT_COUNT = 1;

    /// <summary>
    /// The word from the script. IsPlay, IsMusic and PlayAudio all decide by it.
    /// </summary>
    private string command = "";

    public override LineType Type => LineType.Audio;

    /// <summary>Null when all music stops.</summary>
    public string? AudioName { get; private set; }

    /// <summary>0 = without end.</summary>
    public int RepeatCount { get; private set; } = DEFAULT_REPEAT_COUNT;

    public bool IsLoop => RepeatCount == 0;

    public bool IsPlay => command is CommandConstants.PLAY_MUSIC or CommandConstants.PLAY_SOUND;

    private bool IsMusic => command is CommandConstants.PLAY_MUSIC or CommandConstants.STOP_MUSIC;

    public override void Init(FabletGrammar.LineContext node)
    {
        base.Init(node);
        if (node is not FabletGrammar.LaudioContext statement)
        {
            var stop = (FabletGrammar.Laudio_music_stopContext)node;
            command = stop.audio_music_stop().GetText();
            // The name is optional here, which is why AudioName can be null.
            AudioName = stop.filename()?.GetText();
            return;
        }
        command = statement.audio().GetText();
        AudioName = statement.filename().GetText();
        if (statement.repeat_count()?.GetText() is not { } text)
            return;
        // Text such as "2.5" is reported, and the count stays at 1.
        if (int.TryParse(text, CultureInfo.InvariantCulture, out var count))
            RepeatCount = count;
        else
            ScriptFaults.Report(this, $"[LineAudio] {text} is no number of repeats",
                $"\"{text}\" is no number of repeats: only whole numbers are.");
    }

    public override void Execute()
    {
        PlayAudio();
        EndExecute();
    }

    public override void LeaveOnScreen(FastCompleteResourceCache screen)
    {
        // Music has a single place, so a new music statement drops the earlier one. Sounds are
        // matched by name: after playing "rain" and "door", stopping "rain" leaves "door".
        screen.Forget<LineAudio>(earlier => earlier.IsMusic == IsMusic && (IsMusic || earlier.AudioName == AudioName));
        // Stopped music is kept as a state to restore. A stopped sound has done its work by
        // removing its start.
        if (IsMusic || IsPlay)
            screen.Keep(this);
    }

    /// <summary>It still rains when the reader is back, but a door has long since closed.</summary>
    public override void PrepareResource()
    {
        if (IsMusic || AurivoxAudioManager.Instance.IsStorySFXEndless(Director.StoryCode, AudioName!))
            PlayAudio();
    }

    public override string ToString()
    {
        // The count is written only where it says something: "*PlaySound door 3", but "*PlaySound
        // door" for 1.
        var count = RepeatCount == DEFAULT_REPEAT_COUNT || !IsPlay ? "" : " " + RepeatCount;
        return "*" + command + (AudioName is null ? "" : " " + AudioName) + count;
    }

    private void PlayAudio()
    {
        var audio = AurivoxAudioManager.Instance;
        var (code, chapter) = (Director.StoryCode, Director.ChapterIndex);
        switch (command)
        {
            case CommandConstants.PLAY_MUSIC: audio.ChangeStoryBGMState(code, chapter, AudioName!); break;
            // Music stops by changing to NONE, so a name in the statement has no effect here.
            case CommandConstants.STOP_MUSIC: audio.ChangeStoryBGMState(code, chapter, CommandConstants.NONE); break;
            case CommandConstants.PLAY_SOUND: audio.PostStorySFXPlay(code, AudioName!); break;
            case CommandConstants.STOP_SOUND: audio.PostStorySFXStop(code, AudioName!); break;
        }
    }
}
