using Vantor.UI;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.Tools;

/// <summary>Names what is wrong with the screen in sight: text that is clipped, overlaps or is too small, and missing pictures.</summary>
public static class ScreenCheck
{
    public const float SmallestText = 22f;

    // In canvas units: slanted and outlined letters reach a little beyond their place.
    const float Slack = 3f;

    public static List<string> Run()
    {
        List<Seen> sight = Sight.Frontmost();
        List<Label> labels = [.. sight.Index().Where(seen => seen.Item.Graphic is Text).Select(seen => Read(seen.Item, seen.Index))];
        labels.RemoveAll(label => label.Lines.Count == 0);
        return
        [
            .. labels.SelectMany(FaultsOf),
            .. labels.SelectMany((label, i) => labels.Skip(i + 1).Where(above => !IsOverlaid(label, above) && Overlap(label, above, sight)),
                (label, above) => $"{label} overlaps {above}"),
            .. sight.Where(seen => LacksPicture(seen.Graphic)).Select(seen => $"The picture of {seen.Graphic.Node.Path} is missing"),
        ];
    }

    static Label Read(Seen seen, int order)
    {
        var text = (Text)seen.Graphic;
        var lines = new Dictionary<int, Rect>();
        foreach (TextCharacter character in text.Layout.Characters)
        {
            if (!character.IsVisible) continue;
            var ink = new Rect(character.Origin, new Vector2(character.Advance, text.Layout.Lines[character.Line].CapHeight));
            lines[character.Line] = lines.TryGetValue(character.Line, out Rect line) ? line.Union(ink) : ink;
        }

        // Arcade lettering is fitted to its rect after the layout, with a wide glow round it.
        bool isArcade = text.Node.Parent?.Get<ArcadeText>() != null;
        Rect drawn = text.Mesh.Bounds;
        List<Rect> inks = isArcade && lines.Count > 0 ? [drawn.Grown(-drawn.Height * 0.3f)] : [.. lines.Values];
        return new Label(text, inks.ConvertAll(ink => ink.Transformed(text.Rect.ToScreen)), seen.Clip, order, isArcade);
    }

    static IEnumerable<string> FaultsOf(Label label)
    {
        Text text = label.Text;
        float pixelsPerUnit = text.Canvas.Scale, slack = Slack * pixelsPerUnit;
        Rect ink = label.Lines.Aggregate((all, line) => all.Union(line));

        // What scrolls or can be dragged into sight may stand partly outside it.
        bool moves = Pointers.FindHandler<IDragHandler>(text.Node) != null || text.Node.FindInParents<TextField>() != null
            || text.Node.FindInParents<MarqueeLabel>() != null || text.Node.FindInParents<WheelSpinReel>() != null;
        if (!moves && !Holds(label.Clip.Grown(slack), ink)) yield return $"{label} is clipped";
        if (label.IsArcade) yield break;

        Rect box = text.Rect.ScreenRect.Grown(slack);
        if (text.Layout.IsCut) yield return $"{label} is cut short";
        else if (!moves && text.Rect.Width > 0f && (ink.Width > box.Width || (label.Lines.Count > 1 && ink.Height > box.Height)))
            yield return $"{label} runs out of its box";

        float size = text.Layout.FontSize * Vector2.TransformNormal(Vector2.UnitY, text.Rect.ToScreen).Length() / pixelsPerUnit;
        if (size < SmallestText - 0.05f) yield return $"{label} is only {size:0.#} units high";
    }

    // A tutorial's caption has its plate drawn by the dim layer, where no rect tells of it.
    static bool IsOverlaid(Label below, Label above) =>
        above.Text.Canvas.SortingOrder == CanvasOrder.Tutorial && below.Text.Canvas != above.Text.Canvas;

    static bool Overlap(Label below, Label above, List<Seen> sight)
    {
        // The same words twice are a shadow or a glow.
        if (below.Text.Value == above.Text.Value) return false;
        float slack = Slack * below.Text.Canvas.Scale;
        return below.Lines.SelectMany(_ => above.Lines, (a, b) => a.Intersection(b).Intersection(below.Clip).Intersection(above.Clip))
            .Any(shared => shared.Width > slack && shared.Height > slack
                && !sight[below.Order..above.Order].Exists(between => Hides(between, shared.Center)));
    }

    static bool Hides(Seen seen, Vector2 pixel) =>
        seen is { Graphic: Plate { Top.A: > 0.7f } or Slab or Image or RawImage, Alpha: > 0.7f } && seen.Graphic.Rect.Contains(pixel);

    // An image without a sprite is a plain fill. Only a picture keeps its aspect, and no design has a white square.
    static bool LacksPicture(Graphic graphic) => graphic.Material == null && graphic switch
    {
        RawImage raw => raw.Texture == null,
        Image { Sprite: null } image => image.PreserveAspect
            || (image.Color * image.Tint == Color.White && MathF.Min(image.Rect.Width, image.Rect.Height) > SmallestText),
        _ => false,
    };

    static bool Holds(Rect outer, Rect inner) => outer.Contains(inner.Min) && outer.Contains(inner.Max);

    sealed record Label(Text Text, List<Rect> Lines, Rect Clip, int Order, bool IsArcade)
    {
        public override string ToString() => $"\"{Sight.WordsOf(Text)}\" ({Text.Node.Parent?.Name}/{Text.Node.Name})";
    }
}
