/*
 * Bakes the layers of a sky as separate meshes: dome, ridges, two sets of clouds, town lights,
 * stars and discs. Build reads the plan and the cloud atlas, then writes each layer under the
 * job's path. One random sequence runs by ref through Clouds twice and then Towns, so their order,
 * and how many numbers each draws, decides how the later of them look. Direction turns the plan's
 * degrees into directions, which Radius scales.
 */
using Vantor.Bakery.Painting;
using Vantor.Environment;

namespace Vantor.Bakery.Skies;

/// <summary>Builds a ".sky" text, a <see cref="SkyPlan"/> in JSON, into the meshes of a sky's layers, in a folder of its name.</summary>
public sealed class SkyRecipe : ContentRecipe
{
    const float Radius = 2000f;

    public override string Ending => ".sky";
    public override string[] Code => ["bakery/Skies", "game/Environment/Sky", AtlasRecipe.CodeFolder];
    public override int Stage => 1;

    public override void Build(ContentJob job)
    {
        var plan = Definitions.Fill(new SkyPlan(), job.Text, job.File);
        var atlas = PaintedAtlas.Load(job, plan.cloudAtlas);
        // The ridges draw from a sequence of their own, hashed with 1, so a change to them leaves
        // the clouds alone.
        var chance = new Xorshift(Noise.Hash(plan.seed, 0));
        void Write(string layer, Mesh mesh) => job.Write($"{job.AssetPath}/{layer}", mesh);

        // The dome only has to cover the picture: its shader works by the pixel.
        Write("Dome", SkyShapes.Dome("Dome", Radius, rings: 2, segments: 4));
        Write("Ridges", new RidgeMesher(plan.seed, Radius).Build(plan.ranges));
        Write("CloudsClear", Clouds(job, plan.cloudsClear, atlas, ref chance));
        Write("CloudsRain", Clouds(job, plan.cloudsRain, atlas, ref chance));
        Write("City", Towns(plan.towns, ref chance));
        if (plan.stars != null)
        {
            job.DependOn(plan.stars.AssetPath + ".json");
            Write("Stars", ProceduralStarfield.BuildMesh(plan.stars));
        }
        foreach (var disc in plan.discs)
        {
            // A disc without its atmosphere is a fault and gets no mesh.
            if (job.ReadText(disc.atmosphere + ".json") == null) job.Fault(1, $"expected an atmosphere at \"{disc.atmosphere}\"");
            else Write(disc.name, DiscMesh(disc, Assets.Load<EnvironmentAtmosphereSettings>(disc.atmosphere)));
        }
    }

    public static Vector3 Direction(float heading, float elevation) => Turn.Euler(-elevation, heading, 0f).Forward;

    /// <summary>A far lamp or window: most are orange, some white.</summary>
    public static ProceduralStarfield.Star TownLight(Vector3 place, ref Xorshift chance)
    {
        var light = (chance.Range(0, 6) == 0 ? new Color(0.7f, 0.75f, 0.7f) : new Color(1f, 0.48f, 0.12f)) * chance.Range(0.35f, 1f);
        return new(place, light, new Vector2(chance.Range(1.8f, 3.4f)), new Vector2(chance.Range(0f, Maths.Tau), 0.6f));
    }

    /// <summary>
    /// The azimuth counts from +x towards +z and headings the other way, so azimuth 30 becomes
    /// heading 60.
    /// </summary>
    static Mesh DiscMesh(SkyPlan.Disc disc, EnvironmentAtmosphereSettings light) =>
        SkyShapes.Billboard(disc.name, Radius, 90f - light.sideKeyAzimuth, light.sideKeyElevation + disc.lift, disc.diameter);

    /// <summary>Every corner stands at its card's foot. Its normal holds its offset from there, then the cloud's family.</summary>
    static Mesh Clouds(ContentJob job, SkyPlan.CloudRing[] rings, PaintedAtlas atlas, ref Xorshift chance)
    {
        var builder = new MeshBuilder();
        foreach (var ring in rings)
        {
            var cells = atlas.Named(ring.motif);
            if (cells.Length == 0) job.Fault(1, $"expected a motif \"{ring.motif}\" in the cloud atlas");
            for (int i = 0; i < ring.count && cells.Length > 0; i++)
            {
                var cell = cells[i % cells.Length];
                // Six clouds stand 60 degrees apart and stray up to 18 either way, so neighbours
                // can't swap places.
                float heading = ring.heading + 360f * (i + 0.3f * chance.NextSigned()) / ring.count;
                // Steps of 0.618, wrapped at 1, give 0, 0.618, 0.236, 0.854 of the range:
                // neighbours differ in height and no chance is drawn.
                var foot = Direction(heading, Maths.Lerp(ring.elevation.X, ring.elevation.Y, Maths.Repeat(i * 0.618f, 1f))) * Radius;
                // Degrees become a length on the sphere: 20 give about 698. Every second run
                // through the cells is mirrored: with 3 cells, clouds 3 to 5 get -1.
                float width = Radius * Maths.Deg2Rad * chance.Range(ring.width.X, ring.width.Y), mirror = i / cells.Length % 2 * -2f + 1f;
                int first = builder.VertexCount;
                foreach (var corner in cell.hull)
                {
                    var offset = new Vector3((corner.X - 0.5f) * width * mirror, corner.Y * width / cell.aspect, ring.family);
                    builder.AddVertex(foot, offset, cell.uv.PointAt(corner), new Color(mirror, 0f, 0f));
                }
                // The hull has to list four corners in order round the quad.
                builder.AddQuad(first, first + 1, first + 2, first + 3);
            }
        }
        return builder.ToMesh();
    }

    static Mesh Towns(SkyPlan.Town[] towns, ref Xorshift chance)
    {
        const float Horizon = -0.9f, Depth = 1.1f;
        List<ProceduralStarfield.Star> lights = [];
        foreach (var town in towns)
        {
            for (int i = 0; i < town.lights; i++)
            {
                // The second factor crowds the lights towards the middle. A town's width reaches
                // to either side of its heading, and elevations run from -2 to 0.2.
                var spot = chance.InsideCircle() * chance.Next01();
                lights.Add(TownLight(Direction(town.heading + spot.X * town.width, Horizon + spot.Y * Depth) * Radius, ref chance));
            }
        }
        return ProceduralStarfield.MeshOf("City", [.. lights], Radius);
    }
}
