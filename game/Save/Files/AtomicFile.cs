namespace Vantor.Save;

/// <summary>Puts a finished file in place so that a reader finds the old one or the new one, never neither.</summary>
public static class AtomicFile
{
    public static void Promote(string temporary, string path) => SafeFile.Move(temporary, path);
}
