using System.Net.NetworkInformation;

namespace Vantor.App;

/// <summary>Whether this computer has a network. Asking the system is slow, so it is watched from another thread.</summary>
public static class DeviceNetwork
{
    static volatile bool available = true;

    static DeviceNetwork() => Task.Run(() =>
    {
        NetworkChange.NetworkAvailabilityChanged += (_, change) => available = change.IsAvailable;
        available = NetworkInterface.GetIsNetworkAvailable();
    });

    public static bool IsAvailable => available;
}
