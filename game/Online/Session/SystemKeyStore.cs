using Microsoft.Identity.Client.Extensions.Msal;

namespace Vantor.Online;

/// <summary>Somewhere safe for the vault's key.</summary>
public interface IKeyStore
{
    byte[] Read(string name);

    /// <summary>False when there is no such store, or it did not keep the key.</summary>
    bool TryWrite(string name, byte[] key);
}

/// <summary>The Secret Service, the Keychain or DPAPI, whichever this computer has.</summary>
public sealed class SystemKeyStore(string folder) : IKeyStore
{
    public byte[] Read(string name) => Slot(name).ReadData();

    public bool TryWrite(string name, byte[] key)
    {
        try
        {
            Storage slot = Slot(name);
            slot.VerifyPersistence();
            slot.WriteData(key);
            return key.SequenceEqual(slot.ReadData());
        }
        catch (MsalCachePersistenceException)
        {
            return false;
        }
    }

    Storage Slot(string name) => Storage.Create(new StorageCreationPropertiesBuilder($"vault-{name}.key", folder)
        .WithLinuxKeyring("vantor.vault", "default", "Vantor", new("game", "vantor"), new("vault", name))
        .WithMacKeyChain("Vantor", name)
        .Build());
}
