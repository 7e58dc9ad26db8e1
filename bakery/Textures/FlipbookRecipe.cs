namespace Vantor.Bakery.Textures;

/// <summary>
/// Builds a ".flipbook" text into a sheet of frames, white on black, the first at the top left. The text is JSON: rings and
/// drops that move and grow from the first frame to the last. A frame runs from -1 to 1, with y up.
/// </summary>
public sealed class FlipbookRecipe : ContentRecipe
{
    const int FrameSize = 64;

    sealed class Book
    {
        public int columns = 4, rows = 2;
        public Mark[] marks = [];
    }

    sealed class Mark
    {
        public Vector2 from, to;

        /// <summary>How far it rises above its straight way, halfway along.</summary>
        public float arc;

        /// <summary>How much of its life it draws behind it, ever thinner.</summary>
        public float tail;

        /// <summary>Each in the first frame and in the last. A mark as wide as twice its radius is a full drop.</summary>
        public Vector2 radius, width, opacity = new(1f, 0f);

        /// <summary>Its height as a share of its width.</summary>
        public float squash = 1f;

        /// <summary>
        /// Above 0, it lives its life over and over while the frames loop, so many times, and is this far into the first at the start.
        /// </summary>
        public int loops;
        public float phase;

        /// <summary>It dims from its middle to its rim, for shaders that cut a shape out of the sheet themselves.</summary>
        public bool soft;
    }

    public override string Ending => ".flipbook";
    public override string[] Code => ["bakery/Textures/FlipbookRecipe.cs"];

    public override void Build(ContentJob job)
    {
        var book = Definitions.Fill(new Book(), job.Text, job.File);
        var (columns, rows, marks) = (book.columns, book.rows, book.marks);
        var sheet = new Texture(columns * FrameSize, rows * FrameSize, mips: Mips.Authored);
        var pixels = sheet.Edit<Color32>();
        for (int i = 0; i < pixels.Length; i++)
        {
            var (y, x) = Math.DivRem(i, sheet.Width);
            float age = (x / FrameSize + (rows - 1 - y / FrameSize) * columns + 0.5f) / (columns * rows);
            var place = new Vector2(x % FrameSize + 0.5f, y % FrameSize + 0.5f) * 2f / FrameSize - Vector2.One;
            pixels[i] = Color.White.Brightened(marks.Aggregate(0f, (most, mark) => Math.Max(most, Brightness(mark, place, age))));
        }
        sheet.FillLevels();
        job.Write(job.AssetPath, sheet);
    }

    static float Brightness(Mark mark, Vector2 place, float age)
    {
        if (mark.loops > 0) age = (age * mark.loops + mark.phase) % 1f;
        float Now(Vector2 ends) => Maths.Lerp(ends.X, ends.Y, age);
        Vector2 At(float age) => Vector2.Lerp(mark.from, mark.to, age) + Vector2.UnitY * (4f * mark.arc * age * (1f - age));
        Vector2 centre = At(age), back = At(Math.Max(age - mark.tail, 0f)) - centre;
        float along = mark.tail > 0f ? Maths.Clamp01(Vector2.Dot(place - centre, back) / back.LengthSquared()) : 0f;
        float fromRing = Math.Abs(((place - centre - along * back) / new Vector2(1f, mark.squash)).Length() - Now(mark.radius));
        if (mark.soft) return Now(mark.opacity) * Maths.Clamp01(1f - fromRing / Math.Max(Now(mark.width) / 2f, 0.001f));
        return Now(mark.opacity) * Maths.Clamp01((Now(mark.width) * (1f - along) / 2f - fromRing) * FrameSize / 2f + 0.5f);
    }
}
