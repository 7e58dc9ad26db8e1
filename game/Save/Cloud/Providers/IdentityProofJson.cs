using System.Text;

namespace Vantor.Save;

/// <summary>The proofs of who the player is, as game servers read them.</summary>
public static class IdentityProofJson
{
    public static string GooglePlayGames(string? serverAuthCode) =>
        $"{{\"platform\":\"google_play_games\",\"serverAuthCode\":{Quote(serverAuthCode)}}}";

    public static string GameCenter(GameCenterIdentityProof proof) =>
        $"{{\"platform\":\"game_center\",\"publicKeyUrl\":{Quote(proof.PublicKeyUrl)},\"signature\":{Quote(proof.Signature)},"
        + $"\"salt\":{Quote(proof.Salt)},\"timestamp\":{proof.Timestamp},\"teamPlayerId\":{Quote(proof.TeamPlayerId)}}}";

    internal static string Quote(string? value)
    {
        var quoted = new StringBuilder("\"");
        foreach (char letter in value ?? "")
        {
            if (letter is '\\' or '"') quoted.Append('\\').Append(letter);
            else if (letter < ' ') quoted.Append($"\\u{(int)letter:x4}");
            else quoted.Append(letter);
        }
        return quoted.Append('"').ToString();
    }

    static string Quote(byte[] bytes) => Quote(Convert.ToBase64String(bytes));
}

/// <summary>A signed statement about the player. Nothing here fetches the key that it names.</summary>
public sealed record GameCenterIdentityProof(string PublicKeyUrl, byte[] Signature, byte[] Salt, ulong Timestamp, string TeamPlayerId);
