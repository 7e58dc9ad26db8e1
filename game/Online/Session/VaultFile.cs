using System.Security.Cryptography;
using System.Text;

namespace Vantor.Online;

/// <summary>
/// Secrets by name in one AES-GCM file: where its key lies (1 byte), the key's id (16), nonce (12), tag (16), sealed JSON.
/// The key is in the system's store or, if there was none when the vault was made, in a file that only the player can read.
/// </summary>
public sealed class VaultFile
{
    const int HeaderSize = 17, NonceSize = 12, TagSize = 16, KeySize = 32;
    const int SealedStart = HeaderSize + NonceSize + TagSize;
    const byte KeyInSystem = 1, KeyInFile = 2;

    readonly string path;
    readonly byte[] header, key;
    Dictionary<string, string> values = [];

    VaultFile(string path, byte[] header, byte[] key) => (this.path, this.header, this.key) = (path, header, key);

    /// <summary>May wait for the player's password. Throws when the file cannot be opened; a new key is made only without a file.</summary>
    public static VaultFile Open(string path, IKeyStore? system)
    {
        if (!File.Exists(path)) return Create(path, system);
        byte[] bytes = SafeFile.Read(path);
        if (bytes.Length < SealedStart) throw new InvalidDataException("The vault file is cut short.");

        byte[] header = bytes[..HeaderSize];
        byte[]? key = header[0] == KeyInFile ? SafeFile.Read(KeyPath(path)) : system?.Read(KeyName(header));
        // A locked keyring answers as if it were empty.
        if (key is not { Length: KeySize }) throw new InvalidDataException("The vault's key is not to be had; is the keyring locked?");

        var plain = new byte[bytes.Length - SealedStart];
        using var cipher = new AesGcm(key, TagSize);
        cipher.Decrypt(
            bytes.AsSpan(HeaderSize, NonceSize), bytes.AsSpan(SealedStart), bytes.AsSpan(HeaderSize + NonceSize, TagSize), plain, header);
        return new VaultFile(path, header, key) { values = WireJson.Read<Dictionary<string, string>>(Encoding.UTF8.GetString(plain))! };
    }

    /// <summary>
    /// For a player who begins anew: where the key is gone for good, as for a folder that was copied from another computer, the vault is set
    /// aside for a new one.
    /// </summary>
    public static VaultFile OpenOrReplace(string path, IKeyStore? system)
    {
        // A locked keyring is unlocked to keep something. One that stays locked may still hold the key.
        bool mayBeLocked = File.Exists(path) && SafeFile.Read(path) is [KeyInSystem, ..]
            && system?.TryWrite("probe", RandomNumberGenerator.GetBytes(KeySize)) != true;
        try
        {
            return Open(path, system);
        }
        catch (Exception exception) when (!mayBeLocked && IsLoss(exception))
        {
            File.Move(path, path + ".lost", overwrite: true);
            return Create(path, system);
        }
    }

    public string Read(string name) => values.GetValueOrDefault(name, "");

    public void Write(string name, string value) => Store(new(values) { [name] = value });

    public void Delete(string name)
    {
        if (values.ContainsKey(name)) Store(values.Where(entry => entry.Key != name).ToDictionary());
    }

    static bool IsLoss(Exception exception) => exception is InvalidDataException or CryptographicException or FileNotFoundException;

    static VaultFile Create(string path, IKeyStore? system)
    {
        byte[] header = RandomNumberGenerator.GetBytes(HeaderSize), key = RandomNumberGenerator.GetBytes(KeySize);
        header[0] = system?.TryWrite(KeyName(header), key) == true ? KeyInSystem : KeyInFile;
        if (header[0] == KeyInFile)
        {
            OwnerOnlyFile.Write(KeyPath(path), key);
            Log.Info("[Vault] This computer has no store for secrets, so the vault's key is kept in a file that only you can read.");
        }
        var vault = new VaultFile(path, header, key);
        vault.Store([]);
        return vault;
    }

    static string KeyPath(string path) => Path.ChangeExtension(path, ".key");

    static string KeyName(byte[] header) => Convert.ToHexStringLower(header.AsSpan(1));

    void Store(Dictionary<string, string> next)
    {
        byte[] plain = Encoding.UTF8.GetBytes(WireJson.Write(next));
        var bytes = new byte[SealedStart + plain.Length];
        header.CopyTo(bytes);
        Span<byte> nonce = bytes.AsSpan(HeaderSize, NonceSize);
        RandomNumberGenerator.Fill(nonce);
        using var cipher = new AesGcm(key, TagSize);
        cipher.Encrypt(nonce, plain, bytes.AsSpan(SealedStart), bytes.AsSpan(HeaderSize + NonceSize, TagSize), header);
        LateFlush.Write(path, bytes);
        values = next;
    }
}
