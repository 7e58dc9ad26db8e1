/*
 * Stores, finds and arms the ghost of the player's first run. CaptureFirstRunGhost writes the
 * recording, then a note with its time and a new id, and last puts that id in the save. FindGhost
 * accepts a file only if its note carries the save's id. ArmGhost uses the recording if it can be
 * played, and otherwise sets a target time from the best time in the save.
 */
using System.Globalization;
using System.Text;
using Vantor.Race;
using Vantor.Replay;

namespace Vantor.Story;

// The player's first run, kept as a ghost to race later. A note beside the file ties it to the save that drove it. Older games kept every
// account's in one place, where it is still found.
public static partial class MapCareerEvents
{
    const string GhostFileName = "story_first_run_ghost_v1.bin";
    const string GhostLabel = "FIRST RUN";
    /// <summary>
    /// 16 &lt;&lt; 20 is 16,777,216 bytes. A larger file is not read.
    /// </summary>
    const int LargestGhostBytes = 16 << 20;

    public static string GhostPath => Path.Combine(ExplorerTestSession.LocalDirectory, GhostFileName);
    public static string GhostTimePath => NoteOf(GhostPath);
    public static bool HasFirstRunGhost => FindGhost(out _) != null;
    public static float FirstRunGhostSeconds => TryReadGhostSidecar(out float seconds) ? seconds : 0;

    public static bool TryReadGhostSidecar(out float seconds) => FindGhost(out seconds) != null;

    static string NoteOf(string path) => path + ".time";

    /// <summary>The file with this save's ghost.</summary>
    static string? FindGhost(out float seconds)
    {
        // A lambda cannot write to an out parameter, so the time passes through this local. IsOwn
        // sets it back to 0 on each refusal, which leaves 0 when nothing is found.
        float noted = 0;
        // The order is the preference: the current place wins over the older one.
        string[] places = [GhostPath, Path.Combine(Folders.Persistent, GhostFileName)];
        string? found = Array.Find(places, path => File.Exists(path) && IsOwn(path, out noted));
        seconds = noted;
        return found;
    }

    static bool IsOwn(string path, out float seconds)
    {
        seconds = 0;
        string ghostId = StorySave.Data.firstRunGhostId;
        if (string.IsNullOrEmpty(ghostId) || ReadGhostFile(NoteOf(path)) is not { } bytes) return false;
        // The note holds the seconds on its first line and the id on its second. A shorter note is
        // refused, and further lines are ignored.
        if (Encoding.UTF8.GetString(bytes).Split('\n') is not [var time, var id, ..] || id.Trim() != ghostId) return false;
        if (!float.TryParse(time, NumberStyles.Float, CultureInfo.InvariantCulture, out float noted) || !CareerStars.IsRunTime(noted))
            return false;
        seconds = noted;
        return true;
    }

    public static bool TryReadFirstRunGhost(out byte[]? bytes)
    {
        bytes = FindGhost(out _) is { } path ? ReadGhostFile(path) : null;
        // HasFirstRunGhost only goes by file and note; here the recording itself must also decode
        // and name a car that is in the game.
        if (bytes != null && !IsPlayable(bytes)) bytes = null;
        return bytes != null;
    }

    /// <summary>Only the first one is kept.</summary>
    public static bool CaptureFirstRunGhost(byte[] bytes, float seconds)
    {
        if (bytes is not { Length: > 0 } || !CareerStars.IsRunTime(seconds) || HasFirstRunGhost) return false;
        string ghostId = Guid.NewGuid().ToString("N");
        try
        {
            // The save gets the id only after both writes. If one fails, the save still has no
            // matching ghost and a later run can be captured.
            LateFlush.Write(GhostPath, bytes);
            // The invariant culture keeps the decimal point the same in every language, as IsOwn
            // expects it.
            LateFlush.Write(GhostTimePath, Encoding.UTF8.GetBytes($"{seconds.ToString("R", CultureInfo.InvariantCulture)}\n{ghostId}"));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[MapEvent] First Run ghost not stored: {exception.Message}");
            return false;
        }
        Change(() => StorySave.Data.firstRunGhostId = ghostId);
        return true;
    }

    /// <summary>Without a ghost that can be played, the race goes on against its time alone.</summary>
    public static void ArmGhost(RaceConfig config)
    {
        // Puts back the usual ghost first, so one armed for an earlier race does not stay for a
        // config that wants none.
        GhostCar.UseLocalBestGhost();
        if (config is not { UsesGhost: true, Track: not null }) return;
        if (TryReadFirstRunGhost(out byte[]? bytes))
        {
            GhostCar.ArmLeaderboardGhost(config.Track.Name + (config.ReverseDirection ? RecordKey.ReverseSuffix : ""), bytes, GhostLabel,
                isOwn: true);
            return;
        }
        RaceTheClock(config, StorySave.Data.firstRunBestSeconds);
    }

    static void RaceTheGhost(RaceConfig config, float seconds)
    {
        // RaceTheClock sets the target and switches the ghost off, so it must run before the next
        // line. The delay makes the ghost finish just at the target: for a 60 s run and a target
        // of 76.5 s it starts 16.5 s late.
        RaceTheClock(config, seconds);
        (config.UsesGhost, config.GhostStartDelay) = (true, config.TargetTime - seconds);
    }

    static void RaceTheClock(RaceConfig config, float seconds)
    {
        (config.UsesGhost, config.GhostStartDelay) = (false, 0);
        // A resistance below 1 lengthens the target. With 60 s, resistance 0.8 and assist tier 2
        // it is 60 / 0.8 = 75, plus a delay of min(1.5, 2.25, 6) = 1.5, so 76.5 s.
        config.TargetTime = Math.Max(seconds / PlayerSupport.ResistanceOf(config) + GhostDelayFor(config.AssistTier, seconds), 0);
    }

    /// <summary>Each loss beyond the first holds the ghost back a little longer.</summary>
    public static float GhostDelayFor(int assistTier, float baselineSeconds) =>
        Math.Max(Math.Min(Math.Min(assistTier * 0.75f, 2.25f), baselineSeconds * 0.1f), 0);

    static bool IsPlayable(byte[] bytes)
    {
        try
        {
            // Reading it here finds damage before the race is built. Exceptions that IsDamage does
            // not recognise are passed on.
            return ContentRegistry.GetCarById(GhostCar.ReadPlayable(bytes).Metadata.CarId) != null;
        }
        catch (Exception exception) when (GhostFormat.IsDamage(exception))
        {
            WarnUnreadable(exception);
            return false;
        }
    }

    static byte[]? ReadGhostFile(string path)
    {
        try
        {
            // A missing or too large file gives null without a warning; only a failed read is
            // logged.
            return new FileInfo(path) is { Exists: true, Length: <= LargestGhostBytes } ? SafeFile.Read(path) : null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            WarnUnreadable(exception);
            return null;
        }
    }

    static void WarnUnreadable(Exception exception) =>
        Log.Warning($"[MapEvent] First Run ghost unreadable, racing the time only: {exception.Message}");
}
