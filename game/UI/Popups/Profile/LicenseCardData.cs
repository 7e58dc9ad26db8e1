using Vantor.Car.Preview;

namespace Vantor.UI.Popups;

/// <summary>What a licence card shows and where its buttons lead. An open card follows every change.</summary>
public sealed class LicenseCardData(
    string driverName, int tag, int level, long driveMeters, long startedUnixSeconds, bool isSelf, Action? editName = null)
{
    public const int Unknown = -1;

    public event Action Changed;

    public string DriverName { get; private set; } = string.IsNullOrWhiteSpace(driverName) ? "DRIVER" : driverName.Trim();

    /// <summary>Below 1 for none. The player's own follows a new name as soon as the server has given it.</summary>
    public int Tag { get => IsSelf ? LocalPlayerProfile.Tag : field; private set; } = tag;

    public int Level { get; private set; } = level;
    public long DriveMeters { get; private set; } = driveMeters;

    /// <summary>0 while unknown.</summary>
    public long StartedUnixSeconds { get; private set; } = startedUnixSeconds;

    public string Facts { get; private set; } = "";
    public bool IsSelf { get; } = isSelf;
    public Action? EditName { get; } = editName;
    public int WornBadge { get; private set; }
    public Action OpenBadges { get; private set; }
    public CarDefinition Car { get; private set; }
    public CarPreviewRequest CarPhoto { get; private set; }

    /// <summary>A blank name leaves the old one.</summary>
    public void Fill(string name, int tag, int level, long driveMeters, long startedUnixSeconds, string facts)
    {
        if (!string.IsNullOrWhiteSpace(name)) DriverName = name.Trim();
        Tag = tag;
        Level = level;
        DriveMeters = driveMeters;
        StartedUnixSeconds = startedUnixSeconds;
        Facts = facts ?? "";
        Changed.Raise();
    }

    public LicenseCardData WithFacts(string facts)
    {
        Facts = facts ?? "";
        return this;
    }

    public LicenseCardData WithWornBadge(int code, Action? openBadges = null)
    {
        (WornBadge, OpenBadges) = (code, openBadges ?? OpenBadges);
        Changed.Raise();
        return this;
    }

    public LicenseCardData WithCar(CarDefinition car, CarPreviewRequest photo)
    {
        (Car, CarPhoto) = (car, photo);
        Changed.Raise();
        return this;
    }
}
