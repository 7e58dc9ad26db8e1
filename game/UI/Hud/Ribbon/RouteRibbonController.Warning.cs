/*
 * Chooses the stage of the warning from the road that is left, then colours and flashes the line
 * accordingly. TickRoadWarning runs on each tick and passes stages through SetRoadWarning, which
 * also resets the flash when the ribbon is unbound.
 */
using Vantor.Race;

namespace Vantor.UI.Hud;

// As the road runs out, the rest of the line turns orange, and then flashes red ever faster.
public sealed partial class RouteRibbonController
{
    public enum RoadWarning { None, Warning, Alarm }

    float roadFlashPhase;

    public RoadWarning RoadWarningStage { get; private set; }

    void TickRoadWarning()
    {
        float length = data.TotalLength, left = adapter.RemainingDistance;
        // A window counts as having an end. A course has one if there is a finish line that is not
        // endless.
        bool hasEnd = window != null || FinishLineTrigger.Instance is { Endless: false };
        if (!hasEnd || length <= 1f || left <= 0.5f || adapter.RaceFinished)
        {
            SetRoadWarning(RoadWarning.None);
            return;
        }
        // A window may bring its own thresholds. Otherwise a 2000 m route warns at 700 m, alarms
        // at 360 and flashes fastest at 100.
        if (window == null || !window.RoadAlarmThresholds(out float alarm, out float full))
        {
            alarm = MathF.Min(config.RoadAlarmMetres, length * config.RoadAlarmShare);
            full = MathF.Min(config.RoadAlarmFullMetres, length * config.RoadAlarmFullShare);
        }
        float warning = MathF.Min(config.RoadWarningMetres, length * config.RoadWarningShare);
        SetRoadWarning(left <= alarm ? RoadWarning.Alarm : left <= warning ? RoadWarning.Warning : RoadWarning.None);
        if (RoadWarningStage != RoadWarning.Alarm) return;

        float hertz = Maths.Lerp(config.RoadAlarmFlashSlowHz, config.RoadAlarmFlashFastHz, Maths.InverseLerp(alarm, full, left));
        // The phase is accumulated, so a changing rate does not make the brightness jump. With
        // thresholds of 360 and 100, 230 m left gives 2.75 Hz.
        roadFlashPhase = (roadFlashPhase + hertz * Time.UnscaledFrame) % 1f;
        roadGraphic.Alpha = Maths.Lerp(config.RoadAlarmFlashLowAlpha, 1f, 0.5f + 0.5f * MathF.Cos(Maths.Tau * roadFlashPhase));
    }

    void SetRoadWarning(RoadWarning stage)
    {
        // Leaving early keeps the flash running through an unchanged stage. A real change starts
        // it from full brightness.
        if (stage == RoadWarningStage) return;
        (RoadWarningStage, roadFlashPhase) = (stage, 0f);
        roadGraphic.Alpha = 1f;
        roadGraphic.SetRoadColor(stage switch
        {
            RoadWarning.Warning => config.RoadWarningColor,
            RoadWarning.Alarm => config.RoadAlarmColor,
            _ => null,
        });
    }
}
