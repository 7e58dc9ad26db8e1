using Vantor.Track;
using Part = Vantor.Track.LevelGame.Part;
using Tolerance = Vantor.Bakery.Levels.MeshThinner.Tolerance;

namespace Vantor.Bakery.Levels;

// Triangles are what a frame pays for, and the meshers lay them evenly. These go where they cannot be seen.
public sealed partial class LevelBaker
{
    const int GutterSubmesh = RenderGroups.RetainingSubs - 1;

    /// <summary>Plants stand on the full ground, so the drawn one keeps within the depth of their roots.</summary>
    static readonly Tolerance NearGround = new(Surface: 0.06f, Normal: 0.14f, Colour: 0.05f);

    /// <summary>For groups beyond the far distance, where a pixel covers 6 cm and more.</summary>
    static readonly (Part Part, int Submesh, Tolerance Tolerance)[] FarParts =
    [
        (Part.Ground, 0, new(Surface: 0.25f, Normal: 0.3f, Colour: 0.12f)),
        (Part.Asphalt, 0, new(Surface: 0.008f, Uv: 0.02f)),    // less than its paint lies above it
        (Part.Structures, 0, new(Surface: 0.075f, Outline: 0.05f)),
        (Part.Retaining, GutterSubmesh, new(Surface: 0.04f, Outline: 0.04f)),
    ];

    void ThinGroups()
    {
        Game.farMeshes = new Mesh[Game.groupMeshes.Length];
        Parallel.For(0, Game.GroupCount, threads, group =>
        {
            int first = group * LevelGame.Parts;
            foreach (var (part, submesh, tolerance) in FarParts)
            {
                Game.farMeshes[first + (int)part] = MeshThinner.Thinned(Game.groupMeshes[first + (int)part], submesh, tolerance);
            }
            ref Mesh nearGround = ref Game.groupMeshes[first + (int)Part.Ground];
            nearGround = MeshThinner.Thinned(nearGround, 0, NearGround);

            // Coarse ground would break through the paving and the paths that lie just above it.
            bool covered = Build.sectors.Skip(group * Game.sectorsPerGroup).Take(Game.sectorsPerGroup)
                .Any(sector => sector.frontage?.VertexCount > 0 || sector.paint?.VertexCount > 0);
            if (covered) Game.farMeshes[first + (int)Part.Ground] = null;
        });
    }
}
