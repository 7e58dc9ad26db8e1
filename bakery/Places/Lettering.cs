namespace Vantor.Bakery.Places;

/// <summary>A line of text as flat faces, centred, seen by someone who looks along z.</summary>
static class Lettering
{
    /// <param name="height">Of the capitals.</param>
    /// <param name="lean">How far the letters lean, as a share of their height.</param>
    /// <param name="gap">Added between the letters, in ems.</param>
    public static SolidShape Write(Typeface face, string text, float height, float lean, float gap)
    {
        var line = new SolidShape();
        float pen = 0f;
        foreach ((int i, char letter) in text.Index())
        {
            if (!face.Has(letter)) throw new FormatException($"letters of the title face, not '{letter}'");
            if (i > 0) pen += gap + face.Kerning(text[i - 1], letter);
            foreach (Vector2[] outline in WithHolesJoined(face.OutlineOf(letter).Contours))
                line.Add(SolidShapes.Flat([.. outline.Select(point => point + new Vector2(pen, 0f))]));
            pen += face.AdvanceOf(letter);
        }
        var middle = new Vector3(pen, face.CapHeight, 0f) / 2f;
        return line.Deformed(point => (point - middle + Vector3.Right * lean * (point.Y - middle.Y)) * (height / face.CapHeight));
    }

    // Holes run clockwise. Each is joined to the outline round it by a slit between their nearest corners.
    static List<Vector2[]> WithHolesJoined(Vector2[][] contours)
    {
        List<Vector2[]> outlines = [.. contours.Where(contour => Outlines.Area(contour) > 0f)];
        foreach (Vector2[] hole in contours.Where(contour => Outlines.Area(contour) < 0f))
        {
            var (which, at, start) = (
                from outline in outlines.Index()
                from corner in outline.Item.Index()
                where outline.Item.Count(other => other == corner.Item) == 1
                from inner in hole.Index()
                orderby Vector2.DistanceSquared(corner.Item, inner.Item)
                select (outline.Index, corner.Index, inner.Index)).First();
            outlines[which] = [.. outlines[which][..(at + 1)], .. hole[start..], .. hole[..(start + 1)], .. outlines[which][at..]];
        }
        return outlines;
    }
}
