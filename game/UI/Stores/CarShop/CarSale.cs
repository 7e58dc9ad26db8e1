using Vantor.Audio;
using Vantor.Data;
using Vantor.Economy;
using Vantor.Engine.UI;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

/// <summary>What the shop and the visit do alike.</summary>
static class CarSale
{
    public static string NameOf(CarDefinition car) => (car?.DisplayName).OrIfBlank("-").ToUpperInvariant();

    /// <summary>A dash stands for a figure that the car's sheet does not give.</summary>
    public static string Figure(string format, float value) => value > 0f ? string.Format(format, value) : "-";

    /// <summary>Each label lies in a box of its own, which goes when there is no text for it.</summary>
    public static void FillChips(Text[] labels, IReadOnlyList<string> chips)
    {
        for (int i = 0; i < labels.Length; i++)
        {
            if (labels[i] is not { } label) continue;
            label.Value = chips?.ElementAtOrDefault(i) ?? "";
            (label.Node.Parent ?? label.Node).Active = label.Value != "";
        }
    }

    /// <summary>Takes the buyer to the car that was just paid for. The story hears of a first car by itself.</summary>
    public static void HandOver(bool starter)
    {
        UIAudio.Play(UICue.Purchase);
        if (CarInventory.OwnedCars.LastOrDefault() is not { } newest) return;
        MenuNavigator.Instance?.RevealCarInGarage(newest.instanceId);
        if (starter) StoryMissionFlow.NotifyStarterCarChosen();
    }
}
