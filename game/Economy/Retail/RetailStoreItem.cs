namespace Vantor.Economy;

public enum RetailDepartment { Wheels = 0, Steering = 1, Hangers = 3, Stickers = 4 }

/// <summary>Something on sale in the parts store. Every request makes new ones, so compare them by id.</summary>
public sealed class RetailStoreItem
{
    public required string Id { get; set; }
    public required string DisplayName { get; set; }
    public required string Subtitle { get; set; }
    public int Price { get; set; }    // Silver
    public int GoldPrice { get; set; }    // above 0: sold for Gold instead
    public required Sprite? Icon { get; set; }

    /// <summary>A rim's model loads when it is first asked for, so that listing the rims loads no meshes.</summary>
    public Template? DisplayTemplate
    {
        get => field ??= Department == RetailDepartment.Wheels ? ContentRegistry.GetWheelById(Id)?.Template : null;
        set;
    }

    public RetailDepartment Department { get; set; }
    public RimCategory? RimCategory { get; set; }
    public string? Description { get; set; }
    public bool InDailyStock { get; set; }
    public bool IsNewStock { get; set; }
    public int RequiredLevel { get; set; }
}
