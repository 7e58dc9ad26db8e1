namespace Vantor.Save;

/// <summary>Every choice made in the garage, as named slots under a loadout key.</summary>
public sealed class GarageCustomizationSave
{
    public List<CarCustomizationEntry> cars = [];

    internal void Normalize()
    {
        foreach (var entry in cars ??= []) entry?.slots ??= [];
    }
}

/// <summary>The look kept under one loadout key.</summary>
public sealed class CarCustomizationEntry
{
    public string carId;    // a loadout key, so not always a car's id
    public List<CustomizationSlotSelection> slots = [];
}

/// <summary>One choice: a text or a number, depending on the slot.</summary>
public sealed class CustomizationSlotSelection
{
    public string slotType;
    public string optionId;
    public float floatValue;
}
