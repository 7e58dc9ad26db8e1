using Vantor.Race;
using Vantor.Track;

namespace Vantor.UI.Hud;

/// <summary>A run of which the ribbon shows only the stretch that counts now.</summary>
public abstract class RouteRibbonWindow(RaceTrack? road) : IRouteRibbonProgressSource
{
    public const int Ungraded = -1;

    const float StaleMetres = 0.5f;

    int key;

    public float Start { get; private set; }
    public float TotalLength { get; private set; }
    public int PlayerLapIndex => 0;
    public int TotalLaps => 1;
    public abstract float PlayerLapProgress01 { get; }
    public virtual float RemainingDistance => MathF.Max(0f, TotalLength * (1f - PlayerLapProgress01));
    public virtual bool RaceFinished => FinishLineTrigger.Instance is { State: FinishLineTrigger.RunState.Finished };
    public virtual bool ShowPlayer => true;
    public virtual int ZoneCount => 0;

    /// <summary>Changes whenever a zone may have got another grade.</summary>
    public virtual int ZoneStamp => 0;

    /// <summary>The stretch has moved on since it was captured.</summary>
    public bool Stale
    {
        get
        {
            Read(out float start, out float length, out int windowKey);
            return windowKey != key || MathF.Abs(start - Start) > StaleMetres || MathF.Abs(length - TotalLength) > StaleMetres;
        }
    }

    protected RaceTrack? Road => road.OrNull();

    public abstract void Read(out float start, out float length, out int windowKey);

    public void Capture()
    {
        Read(out float start, out float length, out key);
        (Start, TotalLength) = (start, MathF.Max(0f, length));
    }

    public virtual int CopyRacers(Span<RacerRibbonProgress> destination)
    {
        if (destination.IsEmpty) return 0;
        destination[0] = new(RacerRibbonProgress.PlayerId, 0, PlayerLapProgress01, IsPlayer: true, IsPrimaryRival: false);
        return 1;
    }

    /// <summary>In metres of road.</summary>
    public virtual void GetZone(int index, out float start, out float end) => (start, end) = (0f, 0f);

    public virtual int ZoneGrade(int index) => Ungraded;

    /// <returns>False to leave the distances at which the line flashes to the ribbon.</returns>
    public virtual bool RoadAlarmThresholds(out float redLeft, out float redFullLeft)
    {
        (redLeft, redFullLeft) = (0f, 0f);
        return false;
    }

    /// <summary>Where a road distance lies in the window. On a loop, the far half of the rest counts as behind it.</summary>
    public float Fraction(float station)
    {
        if (TotalLength <= 0f || Road == null) return 0f;
        if (!Road.ClosedLoop) return (station - Start) / TotalLength;
        float loop = Road.SplineLength, ahead = Maths.Repeat(station - Start, loop);
        return (ahead > (TotalLength + loop) / 2f ? ahead - loop : ahead) / TotalLength;
    }

    public float Ahead(float station, float metres) =>
        Road is { ClosedLoop: true } ? Maths.Repeat(station + metres, Road.SplineLength) : station + metres;
}
