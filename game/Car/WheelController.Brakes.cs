namespace Vantor.Car;

// Calipers hang on the spinning anchor like the rest of the wheel, and are turned back by as much as it has rolled.
public sealed partial class WheelController
{
    /// <param name="Mirror">The signs of the part's scale.</param>
    readonly record struct BrakePart(Node Node, Quaternion Rest, Vector3 Mirror, Node? Rotor, Quaternion RotorRest);

    BrakePart[] brakeParts;

    public void EnsureBrakeParts() => brakeParts ??= [.. Node.Children.ToArray().Where(IsBrakePart).Select(Describe)];

    /// <summary>Keeps the calipers still and their rotors spinning, after the anchor was given this roll.</summary>
    public void ApplyBrakeCounterRoll(Quaternion rollLocalRotation)
    {
        EnsureBrakeParts();
        foreach (var (part, rest, mirror, rotor, rotorRest) in brakeParts)
        {
            if (!part.IsAlive()) continue;
            part.LocalRotation = rollLocalRotation.Inverted() * rest;
            if (!rotor.IsAlive()) continue;

            Quaternion spin = rest.Inverted() * rollLocalRotation * rest;
            var axis = new Vector3(spin.X, spin.Y, spin.Z) * mirror * (mirror.X * mirror.Y * mirror.Z);
            rotor.LocalRotation = new Quaternion(axis, spin.W) * rotorRest;
        }
    }

    static BrakePart Describe(Node part)
    {
        var mirror = new Vector3(Maths.Sign(part.LocalScale.X), Maths.Sign(part.LocalScale.Y), Maths.Sign(part.LocalScale.Z));
        Node? rotor = Array.Find(part.Children.ToArray(), IsBrakeRotor);
        return new BrakePart(part, part.LocalRotation, mirror, rotor, rotor?.LocalRotation ?? Quaternion.Identity);
    }
}
