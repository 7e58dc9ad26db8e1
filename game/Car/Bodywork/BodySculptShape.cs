using Vantor.BodySculpt;
using Vantor.Car.Look;

namespace Vantor.Car;

/// <summary>Gives geometry that is made in memory the shape that the shaders give the body, for one part at one moment.</summary>
public sealed class BodySculptShape
{
    readonly Vector3[] controls = new Vector3[RigAsset.Capacity];

    /// <summary>How far each control has moved, in the mesh's space.</summary>
    public ReadOnlySpan<Vector3> Controls => controls;
    public PackedPartBindings? Bindings { get; private set; }
    public InfluenceCount Influences { get; private set; }

    [MemberNotNullWhen(true, nameof(Bindings))]
    public bool Deforming { get; private set; }

    /// <param name="version">The version of the car whose vertices are to be moved.</param>
    public void Prepare(Resident? resident, int bodyPart, CarDetailLevel version)
    {
        (Bindings, Deforming) = (null, false);
        if (!resident.IsAlive() || !resident.IsWarm || resident.Rig.BindingsOf((int)version)?.Of(bodyPart) is not { } bindings) return;
        Matrix4x4 toMesh = resident.Rig.parts[bodyPart].rigToMesh;
        for (int i = 0; i < controls.Length; i++) controls[i] = Vector3.TransformNormal(resident.State.Get(i), toMesh);
        if (resident.State.IsStock) return;
        (Bindings, Influences, Deforming) = (bindings, resident.Rig.influences, true);
    }

    /// <summary>All vertices of the mesh as they are drawn; the same array when the body has its factory shape.</summary>
    public Vector3[] Apply(Vector3[] rest)
    {
        if (!Deforming) return rest;
        var moved = new Vector3[rest.Length];
        for (int i = 0; i < rest.Length; i++) moved[i] = Apply(rest[i], i);
        return moved;
    }

    public Vector3 Apply(Vector3 rest, int vertex) => Deforming ? rest + Bindings.Offset(vertex, Influences, controls) : rest;
}
