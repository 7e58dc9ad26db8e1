using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

/// <summary>What the shop and the visit do alike.</summary>
static class CarSale
{
    public static string NameOf(CarDefinition? car) => (car?.DisplayName).OrIfBlank("-").ToUpperInvariant();

    /// <summary>A dash stands for a figure that the car's sheet does not give.</summary>
    public static string Figure(string format, float value) => value > 0f ? string.Format(format, value) : "-";

    /// <summary>Takes the buyer to the car that was just paid for. The story hears of a first car by itself.</summary>
    public static void HandOver(bool starter)
    {
        UIAudio.Play(UICue.Purchase);
        if (CarInventory.OwnedCars.LastOrDefault() is not { } newest) return;
        if (MenuNavigator.Instance is { } navigator) navigator.MoveUnderWipe(Arrive);
        else Arrive();

        void Arrive()
        {
            MenuNavigator.Instance.RevealCarInGarage(newest.instanceId);
            if (starter) StoryMissionFlow.NotifyStarterCarChosen();
        }
    }
}
