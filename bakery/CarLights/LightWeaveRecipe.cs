/*
 * Turns lamp animations drawn as text into a library that packs every lit cell into one bit and
 * also paints it as a texel. Build parses the text into a Source, and Pack turns each Film into a
 * bit animation. Validation comes next, and a single fault ends the job before anything is painted
 * or written. PaintAtlas then reads the packed bits back, so it needs animations that have passed
 * validation. The finished atlas is set on a copy of the lens material, and the library is written
 * with both.
 */
using Vantor.Car.Effects;

namespace Vantor.Bakery.CarLights;

/// <summary>Builds a ".weave" text, in which lamp animations are drawn with letters, into their library and its atlas.</summary>
public sealed class LightWeaveRecipe : ContentRecipe
{
    const string LensPath = "LightWeave/WovenLens";

    sealed class Source
    {
        public LightWeaveLibrary.Swatch[] palette = [];
        public Film[] animations = [];
    }

    sealed class Film
    {
        public string id = "";
        /// <summary>
        /// The ticks and the rate go into the animation as they stand; Pack neither checks nor
        /// converts them.
        /// </summary>
        public int framesPerSecond = 10, syncDelayTicks = 1, previewTick;
        public LightWeaveSyncMode syncMode;

        /// <summary>From the top; each holds that row of every keyframe, with blanks between them. X is lit.</summary>
        public string[] rows = [];
        /// <summary>
        /// Pack narrows these to byte and sbyte, so a timeline entry has to lie in 0 to 255 and a
        /// motion in -128 to 127.
        /// </summary>
        public int[] timeline = [], motion = [];
    }

    public override string Ending => ".weave";
    public override string[] Code => ["bakery/CarLights"];

    public override void Build(ContentJob job)
    {
        // Named before the text is parsed, so the job knows of the material even if faults end the
        // build early.
        job.DependOn(LensPath + ".material");
        var source = Definitions.Fill(new Source(), job.Text, job.File);
        var library = new LightWeaveLibrary { palette = source.palette, animations = [.. source.animations.Select(Pack)] };
        foreach (var animation in library.animations)
        {
            if (animation.Validate() is { } mistake) job.Fault(1, $"{animation.ContentId}: {mistake}");
        }
        // Waits until the loop has looked at all animations, so that one run reports the mistakes
        // of each.
        if (job.HasFaults) return;

        PaintAtlas(library);
        library.lensMaterial = Assets.Load<Material>(LensPath).Copy();
        library.lensMaterial.Properties.Set("_LWAtlas", library.atlas);
        job.Write(job.AssetPath, library);
    }

    static LightWeaveBitAnimation Pack(Film film)
    {
        // First index the row from the top, second the keyframe: "X. .X" is one row of two
        // keyframes, each two cells wide.
        string[][] rows = [.. film.rows.Select(row => row.Split(' '))];
        var animation = new LightWeaveBitAnimation
        {
            contentId = film.id,
            width = rows.FirstOrDefault()?[0].Length ?? 0,
            height = rows.Length,
            framesPerSecond = film.framesPerSecond,
            timeline = [.. film.timeline.Select(keyframe => (byte)keyframe)],
            motionX = [.. film.motion.Select(motion => (sbyte)motion)],
            syncMode = film.syncMode,
            syncDelayTicks = film.syncDelayTicks,
            previewTick = film.previewTick,
        };
        // Bits are placed by counting cells, so one part of another length would shift all that
        // follow it. Uneven drawings leave without packed keyframes, and Build validates them
        // before PaintAtlas asks for a bit.
        if (rows.Length == 0 || rows.Any(row => row.Length != rows[0].Length || row.Any(part => part.Length != animation.width)))
            return animation;

        animation.packedKeyframes = new byte[rows[0].Length * animation.BytesPerKeyframe];
        for (int keyframe = 0; keyframe < rows[0].Length; keyframe++)
        {
            // Cells count along the rows from the top left, lowest bit first. With a width of 4,
            // column 2 of row 2 is cell 10, which is bit 2 of byte 1.
            foreach (var (bit, cell) in rows.SelectMany(row => row[keyframe]).Index())
            {
                if (cell == 'X') animation.packedKeyframes[keyframe * animation.BytesPerKeyframe + bit / 8] |= (byte)(1 << bit % 8);
            }
        }
        return animation;
    }

    /// <summary>Each animation gets a row of its keyframes.</summary>
    static void PaintAtlas(LightWeaveLibrary library)
    {
        // The widest strip sets the width: 3 keyframes of 4 cells need 12 texels. Shorter strips
        // leave the rest of their rows unpainted.
        int width = library.animations.Max(animation => animation.Width * animation.KeyframeCount), bottom = 0;
        library.atlas = new Texture(width, library.animations.Sum(animation => animation.Height)) { Filter = TextureFilter.Point };
        library.atlasEntries = new LightWeaveLibrary.AtlasEntry[library.animations.Length];
        var texels = library.atlas.Edit<Color32>();
        foreach (var (index, animation) in library.animations.Index())
        {
            library.atlasEntries[index].keyframeX = [.. Enumerable.Range(0, animation.KeyframeCount).Select(i => i * animation.Width)];
            library.atlasEntries[index].keyframeY = [.. Enumerable.Repeat(bottom, animation.KeyframeCount)];
            // Drawings count rows from the top and the atlas from the bottom, so the last row is
            // painted first. As bottom runs on, the next animation starts right above this one;
            // the entry took its value before the loop moved it.
            for (int y = animation.Height - 1; y >= 0; y--, bottom++)
            {
                for (int x = 0; x < animation.Width * animation.KeyframeCount; x++)
                    texels[x + bottom * width] = animation.Bit(x / animation.Width, x % animation.Width, y) ? Color32.White : Color32.Black;
            }
        }
    }
}
