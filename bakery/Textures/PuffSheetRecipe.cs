namespace Vantor.Bakery.Textures;

/// <summary>
/// Films clouds of smoke as they roll over, and lays each film out as a row of frames. A ".puffs" text is JSON: the settings of a
/// <see cref="Film"/>. Red, green and blue hold how bright a texel is when the light comes from above, from the lower left and from the lower right;
/// alpha holds how much smoke is there.
/// </summary>
public sealed class PuffSheetRecipe : ContentRecipe
{
    sealed class Film
    {
        public int clouds = 2, frames = 12, cellSize = 96, seed = 1;

        /// <summary>Large and small lobes on a cloud.</summary>
        public Int2 lobes = new(18, 70);

        /// <summary>Degrees by which a cloud rolls over from the first frame to the last.</summary>
        public float roll = 80f;

        /// <summary>How quickly smoke hides what is behind it, and how quickly it eats light; by half the cell's width.</summary>
        public float thickness = 4f, shade = 3.5f;
    }

    readonly record struct Lobe(Vector3 Place, float Radius, float Haste);

    public override string Ending => ".puffs";
    public override string[] Code => ["bakery/Textures/PuffSheetRecipe.cs"];

    public override void Build(ContentJob job)
    {
        Film film = Definitions.Fill(new Film(), job.Text, job.File);
        int size = film.cellSize;
        var sheet = new Texture(film.frames * size, film.clouds * size) { Wrap = TextureWrap.Clamp };
        var cells = new Color[film.frames * film.clouds][];
        Lobe[][] clouds = [.. Enumerable.Range(0, film.clouds).Select(cloud => Heap(film, new Xorshift((uint)(film.seed + cloud))))];
        Parallel.For(0, cells.Length, i => cells[i] = new Volume(film, clouds[i / film.frames], i % film.frames).Photograph());

        var pixels = sheet.Edit<Color32>();
        for (int i = 0; i < pixels.Length; i++)
        {
            var (y, x) = Math.DivRem(i, sheet.Width);
            pixels[i] = cells[y / size * film.frames + x / size][y % size * size + x % size];
        }
        job.Write(job.AssetPath, sheet);
    }

    /// <summary>A heart, large lobes around it, and small ones upon those.</summary>
    static Lobe[] Heap(Film film, Xorshift random)
    {
        var heap = new List<Lobe> { new(Vector3.Zero, 0.5f, 1f) };
        for (int i = 0; i < film.lobes.X; i++)
            heap.Add(new(random.OnSphere() * random.Range(0.3f, 0.5f), random.Range(0.22f, 0.36f), random.Range(0.7f, 1.3f)));
        for (int i = 0; i < film.lobes.Y; i++)
        {
            Lobe under = heap[random.Range(1, film.lobes.X + 1)];
            Vector3 outwards = (random.OnSphere() + under.Place.Normalized() * 0.8f).Normalized();
            heap.Add(new(under.Place + outwards * (under.Radius * 0.9f), random.Range(0.07f, 0.15f), under.Haste));
        }
        return [.. heap];
    }

    /// <summary>One moment of a cloud, as a cube of densities. Z runs away from the eye.</summary>
    sealed class Volume
    {
        const float Skin = 0.3f, Step = 0.07f;
        const int Steps = 9;

        static readonly Vector3[] Lights = [.. Enumerable.Range(0, 3).Select(static i => new Vector3(Vector2.FromAngle(90f + 120f * i), -0.5f).Normalized())];

        readonly Film film;
        readonly int size;
        readonly float[] density;

        public Volume(Film film, Lobe[] heap, int frame)
        {
            (this.film, size) = (film, film.cellSize);
            density = new float[size * size * size];
            float age = (float)frame / film.frames;
            foreach (Lobe lobe in heap)
                Fill(Vector3.Transform(lobe.Place, Quaternion.CreateFromAxisAngle(Vector3.UnitX, age * film.roll * lobe.Haste * Maths.Deg2Rad)), lobe.Radius);
        }

        float this[Vector3 place]
        {
            get
            {
                Int3 cell = Int3.Floor((place + Vector3.One) * (size * 0.5f));
                bool inside = (uint)cell.X < size && (uint)cell.Y < size && (uint)cell.Z < size;
                return inside ? density[(cell.Z * size + cell.Y) * size + cell.X] : 0f;
            }
        }

        void Fill(Vector3 centre, float radius)
        {
            Int3 Cell(float towards) => Int3.Floor((centre + new Vector3(towards * radius + 1f)) * (size * 0.5f));
            var (first, last) = (Cell(-1f), Cell(1f));
            for (int z = Math.Max(first.Z, 0); z <= Math.Min(last.Z, size - 1); z++)
                for (int y = Math.Max(first.Y, 0); y <= Math.Min(last.Y, size - 1); y++)
                    for (int x = Math.Max(first.X, 0); x <= Math.Min(last.X, size - 1); x++)
                    {
                        float inside = radius - Vector3.Distance(Place(x, y, z), centre);
                        ref float here = ref density[(z * size + y) * size + x];
                        here = Math.Max(here, Maths.Clamp01(inside / Skin));
                    }
        }

        Vector3 Place(int x, int y, int z) => new Vector3(x + 0.5f, y + 0.5f, z + 0.5f) * (2f / size) - Vector3.One;

        public Color[] Photograph()
        {
            var picture = new Color[size * size];
            for (int y = 0; y < size; y++)
                for (int x = 0; x < size; x++)
                    picture[y * size + x] = Look(x, y);
            return picture;
        }

        Color Look(int x, int y)
        {
            float clear = 1f, hidden = 0f;
            Vector3 light = Vector3.Zero;
            for (int z = 0; z < size && clear > 0.01f; z++)
            {
                float here = density[(z * size + y) * size + x];
                if (here <= 0f) continue;
                float through = MathF.Exp(-here * film.thickness * 2f / size), share = clear * (1f - through);
                light += share * LightAt(Place(x, y, z));
                (clear, hidden) = (clear * through, hidden + share);
            }
            // What is clear is bright too, or a dark seam would run around the smoke.
            light = hidden > 0.001f ? light / hidden : Vector3.One;
            return new Color(light.X, light.Y, light.Z, hidden);
        }

        Vector3 LightAt(Vector3 place)
        {
            float From(Vector3 light)
            {
                float passed = 0f;
                for (int step = 1; step <= Steps; step++) passed += this[place + light * (step * Step)];
                return MathF.Exp(-passed * Step * film.shade);
            }
            return new(From(Lights[0]), From(Lights[1]), From(Lights[2]));
        }
    }
}
