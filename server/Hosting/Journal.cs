namespace Vantor.Server;

/// <summary>
/// What the host reads while it serves. It may lead to a file on a full disk, or to a terminal that was closed; the server goes on without it.
/// </summary>
static class Journal
{
    public static void Note(string sentence)
    {
        try
        {
            Console.Error.WriteLine($"[Server] {sentence}");
        }
        catch (IOException)
        {
        }
    }
}
