namespace Vantor.Environment;

/// <summary>The materials of a level's foliage and how far each tier of it is drawn, in metres.</summary>
public sealed class FoliageStyle : Asset
{
    /// <summary>One of each for every draw group of the trees that have meshes.</summary>
    public Material[] bark = [], leaves = [];
    public TreeFieldData.DrawSet[] drawSets = [];
    public Material impostor;

    /// <summary>One of each for every cover set.</summary>
    public Material[] coverNear = [], coverFar = [];
    public float coverNearDistance = 28f, coverFarDistance = 80f;

    public float realDistance = 35f, crossfade = 10f;
    public Vector2 impostorFade = new(500f, 700f);

    /// <summary>The largest tilt of a tree in degrees, and how deep its foot is set.</summary>
    public float tilt = 4f, sink = 0.25f;

    /// <summary>The leaves that blow over the road; their colour is that of the trees that shed them.</summary>
    public Vector2 leafWindLength = new(0.18f, 0.38f), leafWindWidth = new(0.09f, 0.2f);
    public int leafWindSeed = 9187;

    TreeWindow.SetStyle[]? setStyles;

    public bool LookUsable => bark is { Length: > 0 } && leaves?.Length == bark.Length && drawSets is { Length: > 0 };
    public bool CoverLookUsable => coverNear is { Length: > 0 } && coverFar?.Length == coverNear.Length;

    // A range is where a tier starts and ends fading in, then where it starts and ends fading out.
    public Vector4 RealRange => new(0f, 0f, realDistance, realDistance + crossfade);
    public Vector4 ImpostorRange =>
        new(realDistance - crossfade, realDistance, impostorFade.X, Math.Max(impostorFade.Y, impostorFade.X + 1f));
    public Vector4 CoverNearRange => new(0f, 0f, coverNearDistance, CoverHandOver);
    public Vector4 CoverFarRange => new(coverNearDistance, CoverHandOver, CoverHandOver, Math.Max(coverFarDistance, CoverHandOver + 10f));

    float CoverHandOver => 1.5f * coverNearDistance;

    public TreeWindow.SetStyle[] SetStyles()
    {
        if (setStyles?.Length == drawSets.Length) return setStyles;
        return setStyles = Array.ConvertAll(drawSets, set => new TreeWindow.SetStyle
        {
            group = Math.Clamp(set.group, 0, Math.Max(0, bark.Length - 1)),
            setTint = true,
            trunkTint = set.trunkColor.Rgb,
            canopyTint = set.canopyColor.Rgb,
            trunkAo = set.trunkAo,
            canopyAo = set.canopyAo,
            trunkRootBlend = set.trunkRootBlend,
            canopyRootBlend = set.canopyRootBlend,
            canopyRemap = true,
            canopyRect = set.canopyRect,
        });
    }

    public void Invalidate() => setStyles = null;
}
