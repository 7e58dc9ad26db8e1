namespace Vantor.Bakery.People;

/// <summary>A small turn of the head without drawing it anew: the middle of the face slides, its outline stays.</summary>
sealed class Glance
{
    public readonly Vector2 Slide;
    readonly Matrix3x2 toHead;
    readonly Vector2 onPage;

    public Glance(Matrix3x2 head, Vector2 slide)
    {
        Matrix3x2.Invert(head, out toHead);
        (Slide, onPage) = (slide, Vector2.TransformNormal(slide, head));
    }

    public Vector2 Bend(Vector2 point)
    {
        float dome = Math.Max(0, 1 - ((Vector2.Transform(point, toHead) - new Vector2(-2, 20)) / new Vector2(80, 170)).LengthSquared());
        return point + onPage * dome * MathF.Sqrt(dome);
    }
}
