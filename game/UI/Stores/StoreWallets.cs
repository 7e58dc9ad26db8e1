namespace Vantor.UI.Stores;

/// <summary>Lets a store follow the Silver and the Gold balance with one listener.</summary>
static class StoreWallets
{
    public static void Watch(Action changed)
    {
        Unwatch(changed);
        StoryEconomy.Changed += changed;
        ClubEconomy.Changed += changed;
    }

    public static void Unwatch(Action changed)
    {
        StoryEconomy.Changed -= changed;
        ClubEconomy.Changed -= changed;
    }
}
