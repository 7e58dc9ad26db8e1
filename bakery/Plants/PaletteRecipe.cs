using Vantor.Bakery.Painting;
using Vantor.Environment;

namespace Vantor.Bakery.Plants;

/// <summary>Builds a ".plants" text, which is JSON, into a palette: every plant is a motif of an atlas with a height and colours.</summary>
public sealed class PaletteRecipe : ContentRecipe
{
    /// <summary>The height that a cover vertex's full alpha stands for.</summary>
    const float CoverHeightUnit = 2.5f;

    sealed class Palette
    {
        public FoliageStyle style;
        public string treeAtlas = "", coverAtlas = "";
        public Plant[] trees = [], cover = [];
    }

    sealed class Plant
    {
        public string name = "", motif;
        public float height = 10f, sway = 1f;
        public Color leaves = Color.White, bark = Color.FromRgb(0x6E5646);
        public FoliageKind kind;

        /// <summary>For cover: which of the style's materials colours its blossom, and whether it is drawn from afar too.</summary>
        public int set;
        public bool far;

        /// <summary>Cover that lies flat; its height is then its length.</summary>
        public bool lying;
    }

    public override string Ending => ".plants";
    public override string[] Code => ["bakery/Plants/PaletteRecipe.cs", AtlasRecipe.CodeFolder];
    public override int Stage => 1;

    public override void Build(ContentJob job)
    {
        var text = Definitions.Fill(new Palette(), job.Text, job.File);
        IEnumerable<(Plant Plant, PaintedAtlas.Cell Cell)> Variants(Plant[] plants, string atlasPath)
        {
            var atlas = PaintedAtlas.Load(job, atlasPath);
            foreach (var plant in plants.Where(plant => atlas.Named(plant.motif ?? plant.name).Length == 0))
                job.Fault(1, $"expected a motif \"{plant.motif ?? plant.name}\" in {atlasPath}");
            return plants.SelectMany(plant => atlas.Named(plant.motif ?? plant.name).Select(cell => (plant, cell)));
        }

        // A painted tree is all card: its model has no geometry.
        var nothing = new Mesh();
        job.Write(job.AssetPath, new LevelFoliage
        {
            style = text.style,
            palette = [.. Variants(text.trees, text.treeAtlas).Select(each => Tree(each.Plant, each.Cell, nothing))],
            coverPalette = [.. Variants(text.cover, text.coverAtlas).Select(each => Cover(each.Plant, each.Cell))],
        });
    }

    static FoliagePaletteEntry Tree(Plant plant, PaintedAtlas.Cell cell, Mesh mesh) => new()
    {
        template = plant.name,
        species = new FoliageSpecies { kind = plant.kind, scaleRange = Vector2.One, tinted = true },
        model = new TreeFieldData.Variant
        {
            mesh = mesh,
            height = plant.height,
            width = plant.height * cell.aspect,
            impostorUv = cell.uv,
            impostorHull = cell.hull,
            impostorMode = TreeFieldData.ImpostorMode.FourCardinal,
            leafColour = plant.leaves.WithAlpha(plant.sway),
            barkColour = plant.bark,
        },
    };

    /// <summary>One upright quad: it is planted across the road's direction, from where it is seen. What lies sinks from afar.</summary>
    static FoliageCoverEntry Cover(Plant plant, PaintedAtlas.Cell cell)
    {
        const float LyingDepth = 0.12f;
        var builder = new MeshBuilder();
        float width = plant.height * cell.aspect;
        foreach (var corner in cell.hull)
        {
            Vector2 offset = new((corner.X - 0.5f) * width, corner.Y * plant.height);
            var position = plant.lying ? (offset - Vector2.UnitY * plant.height / 2f).AtHeight(0f) : new Vector3(offset, 0f);
            float sinks = plant.lying ? LyingDepth : offset.Y;
            builder.AddVertex(position, plant.lying ? Vector3.Up : Vector3.Back, cell.uv.PointAt(corner),
                plant.leaves.WithAlpha(sinks / CoverHeightUnit));
        }
        builder.AddQuad(0, 1, 2, 3);
        return new FoliageCoverEntry
        {
            template = plant.name,
            species = new CoverSpecies { scaleRange = Vector2.One },
            model = new GroundPlantFieldData.Variant
            {
                mesh = builder.ToMesh(),
                radius = width / 2f,
                height = plant.lying ? 0f : plant.height,
                materialSet = plant.set,
                farTier = plant.far,
            },
        };
    }
}
