namespace Vantor.Bakery.People;

/// <summary>The pictures of one text, each drawn anew and so sharp. Figure comes first: it finds the head.</summary>
/// <param name="mood">One of those that the first line names: its number is then 1 in the text, and that of all others 0.</param>
sealed class FigureCrops(FigureLibrary library, string name, string mood = null)
{
    const int FigureWidth = 820, FigureHeight = 1312;
    const float PageWidth = 600, PageTop = -320, HeadHeight = 204;

    static readonly Vector3 TokenGround = Color.FromRgb(0x3A6490).Rgb;

    Matrix3x2 head;

    /// <summary>Everything is drawn looking left; "mirror=1" on the first line turns the finished figure, light and all.</summary>
    float Facing => library.Pieces[name].Head.Options.ContainsKey("mirror") ? -1 : 1;

    public string[] Moods => library.Pieces[name].Head.Options.GetValueOrDefault("moods", "").Split(',', StringSplitOptions.RemoveEmptyEntries);

    public FigurePicture Figure() => Draw(FigureWidth, FigureHeight, new(0, PageTop), 0, FigureWidth / PageWidth, 1);

    public FigurePicture Portrait(int size) => Bust(size, 2.0f, .45f, 4, 1);

    public FigurePicture MapFace() => Bust(256, 2.4f, .40f, -10, 1.35f);

    /// <summary>The face that stands before a name in running text.</summary>
    public FigurePicture Token() => Bust(96, 1.6f, .46f, -4, 1.6f).OnDisc(TokenGround);

    public FigurePicture Logo() => Draw(512, 512, default, .5f, 512 / 220f, 1);

    FigurePicture Bust(int size, float heads, float eyesDown, float middle, float inkGain)
    {
        float scale = size / (heads * HeadHeight * MathF.Sqrt(Math.Abs(head.GetDeterminant())));
        return Draw(size, size, Vector2.Transform(new(middle, 0), head), eyesDown, scale, inkGain);
    }

    FigurePicture Draw(int width, int height, Vector2 anchor, float anchorDown, float scale, float inkGain)
    {
        Matrix3x2 view = Matrix3x2.CreateTranslation(-anchor) * Matrix3x2.CreateScale(scale * Facing, scale)
            * Matrix3x2.CreateTranslation(width / 2f, height * anchorDown);
        using var sheet = new CelSheet(width, height);
        var painter = new FigurePainter(library, sheet, view, inkGain);
        foreach (string other in Moods) painter.Root.Names[other] = other == mood ? 1f : 0f;
        painter.Draw(name);
        head = painter.Head;
        return new FigureFinish(sheet, view, painter.Root, inkGain).Develop();
    }
}
