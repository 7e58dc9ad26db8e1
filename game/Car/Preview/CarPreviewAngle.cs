namespace Vantor.Car.Preview;

/// <summary>From where a car is photographed, counted from the usual three-quarter view.</summary>
/// <param name="YawOffset">Turns the car.</param>
/// <param name="PitchOffset">Swings the camera up round the car.</param>
/// <param name="Mirrored">Car and camera change sides.</param>
public readonly record struct CarPreviewAngle(
    string Id, float YawOffset, float PitchOffset = 0f, float DistanceScale = 1f, bool Mirrored = false)
{
    public static CarPreviewAngle Default => new("hero", 0f);
    public static CarPreviewAngle DefaultMirrored => Default.WithMirrored(true);

    public float DistanceScale { get => field > 0f ? field : 1f; } = DistanceScale;

    public CarPreviewAngle WithMirrored(bool mirrored) => this with { Mirrored = mirrored };
}
