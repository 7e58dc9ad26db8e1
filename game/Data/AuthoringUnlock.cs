namespace Vantor.Data;

/// <summary>Opens every content gate for the makers' garage. In the game it stays shut, whoever sets it.</summary>
public static class AuthoringUnlock
{
    public static bool Active
    {
        get => false;
        set { }
    }
}
