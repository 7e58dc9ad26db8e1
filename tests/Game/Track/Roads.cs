using Vantor.Track;

namespace Vantor.Tests.Track;

/// <summary>Roads that several tests share.</summary>
static class Roads
{
    /// <summary>A ring of a kilometre with a control point every 100 m.</summary>
    public static LevelTrack Kilometre(bool loop, Action<LevelPath> change = null)
    {
        var path = new TestRoad { Loop = loop }.Bend(1000f / Maths.Tau, 360f).BuildPath();
        path.length = 1000f;
        path.controlPointDistance = [.. Enumerable.Range(0, 11).Select(point => point * 100f)];
        change?.Invoke(path);
        return LevelTrack.SpawnBare(path);
    }

    /// <summary>A hairpin to the right from 100 m, then an open bend to the left from about 263 m.</summary>
    public static TestRoad Pass() => new TestRoad().Straight(100f).Bend(20f, 180f).Straight(100f).Bend(50f, -90f).Straight(100f);
}
