using Vantor.AI;
using static Vantor.Engine.Maths;

namespace Vantor.Race;

/// <summary>The scoring boxes of one stretch, laid out on a road of a certain width.</summary>
public sealed class DriftBattleZoneLayout
{
    const float OuterWidth = 2.5f, InnerSize = 4f, EdgeInset = 0.3f, CloseMargin = 1.5f, ShortestZone = 0.5f, BodyRoom = 0.9f;

    /// <summary>An outer box has no far side: swinging the tail over the edge line is what it asks for.</summary>
    const float Open = 1000f;

    /// <summary>The car's own line through a box is meant for a slide of 30 degrees.</summary>
    const float AimSlipSine = 0.5f;

    /// <param name="Side">-1 left, 1 right.</param>
    /// <param name="Box">The lateral offsets between which a pass is good.</param>
    /// <param name="Great">Those between which it is great.</param>
    public readonly record struct Zone(float Start, float End, float Side, bool Inner, Span Box, Span Great)
    {
        public float Length => End - Start;
    }

    public readonly record struct Span(float Lo, float Hi)
    {
        public bool Contains(float value, float margin = 0f) => value >= Lo - margin && value <= Hi + margin;
    }

    readonly Zone[] zones;

    public DriftBattleZoneLayout(DriftBattleSectionDefinition section)
    {
        zones = Array.ConvertAll(section?.zones ?? [], static zone => new Zone(
            zone.start, zone.start + MathF.Max(ShortestZone, zone.length), zone.side == DriftBattleZoneSide.Right ? 1f : -1f,
            zone.type == DriftBattleZoneType.Inner, default, default));
        BotStart = new float[Count];
        BotEnd = new float[Count];
        BotLateral = new float[Count];
        Configure(1f);
    }

    public int Count => zones.Length;
    public Zone this[int index] => zones[index];
    public float HalfWidth { get; private set; }

    /// <summary>Where the middle of a car is to be so that the tested point of it is in each box.</summary>
    public float[] BotStart { get; }
    public float[] BotEnd { get; }
    public float[] BotLateral { get; }

    public void Configure(float halfWidth)
    {
        HalfWidth = MathF.Max(1f, halfWidth);
        float edge = MathF.Max(0.5f, HalfWidth - EdgeInset), inner = MathF.Min(2f * edge, InnerSize), outer = MathF.Min(2f * edge, OuterWidth);
        for (int i = 0; i < Count; i++)
        {
            (Span box, Span great) = zones[i].Inner
                ? (new Span(edge - inner, edge), new Span(edge - 0.75f * inner, edge - 0.25f * inner))
                : (new Span(edge - outer, Open), new Span(edge - outer / 3f, Open));
            zones[i] = zones[i] with { Box = OnSide(box, zones[i].Side), Great = OnSide(great, zones[i].Side) };
        }
    }

    /// <returns>0 a miss, 1 close, 2 good, 3 great.</returns>
    public int GradeAt(int index, float lateral)
    {
        Zone zone = zones[index];
        return zone.Great.Contains(lateral) ? 3 : zone.Box.Contains(lateral) ? 2 : zone.Box.Contains(lateral, CloseMargin) ? 1 : 0;
    }

    /// <summary>The part of a box that lies on the road.</summary>
    public Span PaintedBounds(int index)
    {
        float edge = MathF.Max(0.5f, HalfWidth - EdgeInset);
        return new Span(ClampSigned(zones[index].Box.Lo, edge), ClampSigned(zones[index].Box.Hi, edge));
    }

    public void FillBotTargets(float rearOffset, float frontOffset)
    {
        for (int i = 0; i < Count; i++)
        {
            Zone zone = zones[i];
            float reach = zone.Inner ? frontOffset : rearOffset;
            (BotStart[i], BotEnd[i]) = (zone.Start - reach, zone.End - reach);
            float middle = (ClampSigned(zone.Great.Lo, HalfWidth) + ClampSigned(zone.Great.Hi, HalfWidth)) / 2f;
            BotLateral[i] = ClampSigned(middle - AimSlipSine * MathF.Abs(reach) * zone.Side, MathF.Max(0f, HalfWidth - BodyRoom));
        }
    }

    /// <summary>The section as a rival's pilot plans it. Fill the targets first.</summary>
    public DriftStretch StretchFor(DriftBattleSectionDefinition section, float rearOffset, float frontOffset) =>
        new(section.approachStart, section.judgedStart, section.judgedEnd)
        {
            Zones = [.. zones.Select((zone, i) => new DriftStretch.Zone(BotStart[i], BotEnd[i], BotLateral[i], zone.Side, zone.Inner))],
            RearOffset = rearOffset,
            FrontOffset = frontOffset,
            ZoneLimit = MathF.Max(0f, HalfWidth - BodyRoom),
        };

    static Span OnSide(Span right, float side) => side > 0f ? right : new Span(-right.Hi, -right.Lo);
}
