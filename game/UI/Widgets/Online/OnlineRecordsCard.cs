/*
 * Shows a list of records one at a time, each with its course, mode, top rows and the player's
 * row. Show replaces the list, applies the first record and restarts the Step routine, which fades
 * the board out, applies the next record and fades it in. Disabling stops the routine but keeps
 * records and index, so enabling goes on from the same place.
 */
using Vantor.Online;
using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>The player's best online records in turn: for each the course, the top three of its board and the player's own place.</summary>
public sealed class OnlineRecordsCard : Component
{
    const float StepSeconds = 4f, FadeSeconds = 0.25f;

    [Authored] OpacityGroup board;
    [Authored] Node emptyState;
    [Authored] Graphic trackLine, modeChip;
    [Authored] Text trackName, modeLabel;
    [Authored] OnlineRecordsRow[] topRows = [];
    [Authored] OnlineRecordsRow playerRow;
    [Authored] Graphic[] dots = [];
    [Authored] Color dotOn = MenuStyle.Accent, dotOff = new(0.72f, 0.8f, 0.86f, 0.3f);
    [Authored] Color timedColor = MenuStyle.Accent, driftColor = new(1f, 0.48f, 0.85f);

    BestRecord[] records = [];
    int index;
    Routine? stepping;

    public void Show(BestRecord[]? best)
    {
        (records, index) = (best ?? [], 0);
        (emptyState.Active, board.Node.Active) = (records.Length == 0, records.Length > 0);
        if (records.Length > 0) Apply(records[0]);
        RefreshDots();
        Restart();
    }

    protected override void OnEnable() => Restart();

    protected override void OnDisable() => StopRoutine(stepping);

    static string ValueText(BestRecord record, int value)
    {
        if (record.IsDrift) return LocaleFormatting.Integer(value);
        // Digits below a hundredth are cut off, not rounded: 83456 gives 8345 hundredths and reads
        // 1:23.45. A negative value reads as 0.
        int hundredths = Math.Max(value, 0) / 10;
        return $"{hundredths / 6000}:{hundredths / 100 % 60:00}.{hundredths % 100:00}";
    }

    void Apply(BestRecord record)
    {
        // A track that cannot be resolved leaves the picture and the name empty, while the mode
        // and the places still show.
        bool known = RecordKey.TryResolve(record.track_id, out TrackDefinition? track, out _);
        trackLine.ShowSprite(known ? track!.PreviewImage ?? track.KeyArtImage : null);
        trackName.Value = known ? RecordKey.CourseTitle(record.track_id) : "";
        modeChip.Color = modeLabel.Color = record.IsDrift ? driftColor : timedColor;
        modeLabel.Value = record.IsDrift
            ? LocalizationService.Get(LocKey.UiOnlineRecordsDrift, "DRIFT")
            : LocalizationService.Get(LocKey.UiOnlineRecordsTimed, "TIMED");

        BestRecordRow[] top = record.top ?? [];
        for (int i = 0; i < topRows.Length; i++)
        {
            topRows[i].Node.Active = i < top.Length;
            if (i < top.Length) topRows[i].ShowPlace(top[i], ValueText(record, top[i].value));
        }
        // With three top rows, rank 2 is already among them and hides this row, while rank 5 shows
        // it.
        playerRow.Node.Active = top.Length < record.rank;
        playerRow.ShowOwn(record.rank, ValueText(record, record.value));
    }

    void RefreshDots()
    {
        // A single record shows no dots, as there is nothing to turn to.
        for (int i = 0; i < dots.Length; i++)
            (dots[i].Node.Active, dots[i].Color) = (records.Length > 1 && i < records.Length, i == index ? dotOn : dotOff);
    }

    void Restart()
    {
        StopRoutine(stepping);
        // The old routine may have been stopped in the middle of a fade.
        board.Alpha = 1f;
        // While the card is not running nothing starts here, and OnEnable calls this again. A
        // single record stands still.
        stepping = IsRunning && records.Length > 1 ? StartRoutine(Step()) : null;
    }

    IEnumerator Step()
    {
        while (true)
        {
            yield return Wait.RealSeconds(StepSeconds);
            yield return MenuMotion.Over(FadeSeconds, share => board.Alpha = 1f - share);
            // The record changes while the board is at alpha 0, so the swap is not seen.
            index = (index + 1) % records.Length;
            Apply(records[index]);
            RefreshDots();
            yield return MenuMotion.Over(FadeSeconds, share => board.Alpha = share);
        }
    }
}
