namespace Vantor.BodySculpt;

/// <summary>The shape of one car's body: how far each control of its rig has been moved. All zero is the stock shell.</summary>
public sealed class State
{
    /// <summary>A control that has moved less than this, squared, stands still.</summary>
    public const float Unmoved = 1e-14f;

    readonly Vector4[] values = new Vector4[RigAsset.Capacity];

    /// <exception cref="ArgumentException">The rig is missing or faulty.</exception>
    public State(RigAsset rig)
    {
        ArgumentNullException.ThrowIfNull(rig);
        if (!rig.IsValid(out string error)) throw new ArgumentException(error, nameof(rig));
        Rig = rig;
    }

    public RigAsset Rig { get; }

    /// <summary>Changes with every change of the shape; whatever lies on the body compares it with the one it was made for.</summary>
    public uint ChangeVersion { get; set; }

    public ReadOnlySpan<Vector4> Values => values;

    public bool IsStock
    {
        get
        {
            foreach (Vector4 value in values)
            {
                if (value.LengthSquared() > Unmoved) return false;
            }
            return true;
        }
    }

    public Vector3 Get(int index) => values[index].AsVector3();

    public void CopyTo(Vector4[] destination)
    {
        if (destination == null || destination.Length < RigAsset.Capacity) throw new ArgumentException("Need 64 slots.");
        values.CopyTo(destination, 0);
    }

    public void Replace(ReadOnlySpan<Vector4> source)
    {
        for (int i = 0; i < values.Length; i++)
            values[i] = i < Rig.controls.Length ? new Vector4(source[i].AsVector3(), 0) : default;
        ChangeVersion++;
    }

    public void Reset()
    {
        Array.Clear(values);
        ChangeVersion++;
    }

    /// <summary>Takes on exactly the shape that saving and loading would give.</summary>
    public void SnapToWirePrecision()
    {
        for (int i = 0; i < Rig.controls.Length; i++)
        {
            Vector3 value = values[i].AsVector3(), extent = Rig.controls[i].quantizationExtent;
            for (int axis = 0; axis < 3; axis++) value[axis] = Codec.Dequantize(Codec.Quantize(value[axis], extent[axis]), extent[axis]);
            values[i] = new Vector4(value, 0);
        }
        ChangeVersion++;
    }
}
