namespace Vantor.Places;

/// <summary>Where a <see cref="MenuCarStage"/> stands a car: on the floor, with the nose along its forward.</summary>
public sealed class CarPlaceholder : Component;
