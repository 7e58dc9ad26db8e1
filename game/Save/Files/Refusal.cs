namespace Vantor.Save;

/// <summary>Lets a guard of a Try operation say no, and why, in one line.</summary>
internal static class Refusal
{
    public static bool Of(string reason, out string? error)
    {
        error = reason;
        return false;
    }
}
