namespace Vantor.Bakery.Painting;

/// <summary>Paints one variant of a motif. The same motif and variant always give the same picture.</summary>
public sealed partial class MotifPainter
{
    /// <summary>How open what lies under a bough is.</summary>
    const float Shaded = 0.1f;

    /// <summary>Texels kept free round a picture, so that no tip is cut off.</summary>
    const float Margin = 3f;

    readonly Motif motif;
    readonly LightCanvas canvas;
    Xorshift chance;

    MotifPainter(Motif motif, int variant)
    {
        this.motif = motif;
        canvas = new LightCanvas(motif.width, motif.height, wraps: motif.kind == MotifKind.ForestEdge);
        chance = new Xorshift(Noise.Hash(motif.seed, variant));
    }

    public static Color32[] Paint(Motif motif, int variant)
    {
        var painter = new MotifPainter(motif, variant);
        var frame = new Rect(Margin, 0f, motif.width - 2f * Margin, motif.height - Margin);
        painter.Paint(frame, Maths.Lerp(motif.trunk.X, motif.trunk.Y, variant / Math.Max(1f, motif.count - 1f)));
        return painter.canvas.Resolve();
    }

    void Paint(Rect frame, float trunk)
    {
        switch (motif.kind)
        {
            case MotifKind.Conifer: Conifer(frame, trunk, motif.parts + chance.Range(-1, 2)); break;
            case MotifKind.Pine: Pine(frame, trunk); break;
            case MotifKind.Broadleaf: Broadleaf(frame, trunk, motif.parts, motif.leaf); break;
            case MotifKind.Bamboo: Bamboo(frame); break;
            case MotifKind.Bush: Bush(frame); break;
            case MotifKind.Rock: Rock(frame); break;
            case MotifKind.Grove: Grove(frame); break;
            case MotifKind.ForestEdge: ForestEdge(); break;
            case MotifKind.Grass: Grass(frame); break;
            case MotifKind.Pampas: Pampas(frame); break;
            case MotifKind.Fern: Fern(frame); break;
            case MotifKind.Flowers: Flowers(frame); break;
            case MotifKind.Litter: Litter(frame, trunk); break;
            case MotifKind.Cumulus: Cumulus(frame); break;
            case MotifKind.Streaks: Streaks(frame); break;
            case MotifKind.Town or MotifKind.TownLights: Town(frame, lights: motif.kind == MotifKind.TownLights); break;
            default: CloudBank(frame); break;
        }
    }

    float Between(float least, float most) => chance.Range(least, most);

    float Shake(float amount) => chance.NextSigned() * amount;

    /// <summary>A point of a frame, from -1 to 1 across and from 0 to 1 up.</summary>
    static Vector2 At(Rect frame, float across, float up) => frame.PointAt(new Vector2(across * 0.5f + 0.5f, up));

    /// <summary>Points spread evenly over a disc of radius 1, like the seeds of a sunflower.</summary>
    Vector2 Spread(int index, int count) => Vector2.FromAngle(index * 137.5f + Shake(22f)) * MathF.Sqrt((index + 0.6f) / count);
}
