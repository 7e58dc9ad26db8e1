namespace Vantor.Car.Look;

// What a template says about its rear bumper: where the pipes leave it, its profile, and corrections for single designs.
public sealed partial class ExhaustMount
{
    public const float ProfileHalfSpan = 0.85f, ProfileStep = 0.05f;
    public const int ProfileSamples = 35;

    const float MaxFitBack = 0.15f, MaxFitUp = 0.08f, MaxFitCutoutX = 0.15f, MinFitScale = 0.9f, MaxFitScale = 1.1f;

    static readonly Vector3 MaxFitShift = new(0.05f, 0.05f, 0.06f);

    public struct DesignFit
    {
        public string design;
        public Vector3 offset;
        public float scale;
    }

    /// <summary>The car's own exits, and the two corners of its bumper, from the anchor.</summary>
    [Authored] public Vector3[] exits = [Vector3.Zero], corners = [Vector3.Zero];

    /// <summary>From left to right in the car's space; not a number where the body has no rear face.</summary>
    [Authored] float[] rearFaceZ = [], rearEdgeY = [];
    [Authored] DesignFit[] designFits = [];

    public bool HasRearProfile => rearFaceZ.Length == ProfileSamples && rearEdgeY.Length == ProfileSamples;

    public static float ProfileX(int index) => ProfileStep * index - ProfileHalfSpan;

    public void SetRearProfile(float[] faceZ, float[] edgeY)
    {
        if (faceZ?.Length != ProfileSamples || edgeY?.Length != ProfileSamples)
            throw new ArgumentException($"Rear profile needs {ProfileSamples} samples per array.");
        (rearFaceZ, rearEdgeY) = ([.. faceZ], [.. edgeY]);
    }

    public void ClearRearProfile() => (rearFaceZ, rearEdgeY) = ([], []);

    /// <summary>The rearmost face and the lowest edge over a stretch of the bumper.</summary>
    public bool TrySampleRearProfile(float minX, float maxX, out float faceZ, out float edgeY)
    {
        faceZ = edgeY = float.PositiveInfinity;
        if (!HasRearProfile) return false;
        int first = Math.Clamp(Maths.FloorToInt((minX + ProfileHalfSpan) / ProfileStep), 0, ProfileSamples - 1);
        int last = Math.Clamp(Maths.CeilToInt((maxX + ProfileHalfSpan) / ProfileStep), 0, ProfileSamples - 1);
        for (int i = first; i <= last; i++)
        {
            if (HasFaceAt(i)) (faceZ, edgeY) = (Math.Min(faceZ, rearFaceZ[i]), Math.Min(edgeY, rearEdgeY[i]));
        }
        return float.IsFinite(faceZ);
    }

    /// <summary>How far to either side the bumper stays within a depth of its middle.</summary>
    public float FlatRearHalfWidth(float depth)
    {
        const int middle = ProfileSamples / 2;
        if (!HasRearProfile || !HasFaceAt(middle)) return 0;
        bool IsFlat(int i) => HasFaceAt(i) && rearFaceZ[i] - rearFaceZ[middle] <= depth;
        return ProfileStep * Enumerable.Range(1, middle).TakeWhile(step => IsFlat(middle - step) && IsFlat(middle + step)).Count();
    }

    public bool TryGetDesignFit(string designId, out Vector3 offset, out float scale)
    {
        int index = string.IsNullOrEmpty(designId) ? -1 : Array.FindIndex(designFits, fit => fit.design == designId);
        DesignFit found = index < 0 ? default : designFits[index];
        offset = Vector3.Clamp(
            found.offset, -new Vector3(MaxFitCutoutX, MaxFitShift.Y, MaxFitBack), new Vector3(MaxFitCutoutX, MaxFitUp, MaxFitShift.Z));
        scale = found.scale > 0 ? Maths.Clamp(found.scale, MinFitScale, MaxFitScale) : 1;
        return index >= 0;
    }

    /// <summary>A fit that changes nothing only removes the design's last one.</summary>
    public void SetDesignFit(string designId, Vector3 offset, float scale)
    {
        var fits = designFits.Where(fit => fit.design != designId);
        if (offset.LengthSquared() >= 1e-10f || !Maths.Approximately(scale, 1))
            fits = fits.Append(new DesignFit { design = designId, offset = offset, scale = scale });
        designFits = [.. fits.OrderBy(fit => fit.design, StringComparer.Ordinal)];
    }

    bool HasFaceAt(int index) => !float.IsNaN(rearFaceZ[index] + rearEdgeY[index]);
}
