namespace Vantor.Environment;

// Which trees the camera sees, or soon will.
public sealed partial class TreeWindow
{
    /// <summary>Along the view to the nearest point of the tree's box; without a view, from eye to box.</summary>
    float NearestDepth(int tree, Vector3 eye, Vector3? forward)
    {
        Vector3 offset = boxes[tree].Center - eye, half = boxes[tree].Extents;
        return forward is { } ahead
            ? Vector3.Dot(ahead, offset) - Vector3.Dot(Vector3.Abs(ahead), half)
            : Math.Max(0f, offset.Length() - half.Length());
    }

    bool Inside(in Frustum view, int tree, float pad)
    {
        for (int i = 0; i < 6; i++)
        {
            var (plane, box) = (view[i], boxes[tree]);
            if (plane.D + Vector3.Dot(plane.Normal, box.Center) + Vector3.Dot(Vector3.Abs(plane.Normal), box.Extents) < -pad) return false;
        }
        return true;
    }

    /// <summary>What the camera would see in the field's space if it opened so many degrees wider on each side.</summary>
    static Frustum WidenedPlanes(Camera? camera, float degrees, in Matrix4x4 localToWorld)
    {
        const float Widest = 85f;
        var toView = localToWorld * camera!.WorldToView;
        if (camera.orthographic || degrees <= 0f) return new Frustum(toView * camera.ViewToClip);
        float half = camera.fieldOfView / 2f, across = MathF.Atan(MathF.Tan(half * Maths.Deg2Rad) * camera.Aspect) * Maths.Rad2Deg;
        var clip = camera.ViewToClip;
        clip.M22 = 1f / MathF.Tan(Math.Min(half + degrees, Widest) * Maths.Deg2Rad);
        clip.M11 = 1f / MathF.Tan(Math.Min(across + degrees, Widest) * Maths.Deg2Rad);
        return new Frustum(toView * clip);
    }
}
