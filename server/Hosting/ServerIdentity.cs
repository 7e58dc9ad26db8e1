using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;

namespace Vantor.Server;

/// <summary>The key and the certificate of a server for friends: made at its first start, in files that only its owner can read.</summary>
public static class ServerIdentity
{
    public static string Key(string folder) => File.ReadAllText(Keep(Path.Combine(folder, "key.txt"), Digest.NewSecret)).Trim();

    public static string OwnCertificateFile(string folder) => Keep(Path.Combine(folder, "certificate.pem"), NewCertificate);

    /// <summary>The certificate with its key, then its chain.</summary>
    public static X509Certificate2Collection Load(string pemFile)
    {
        using var withKey = X509Certificate2.CreateFromPemFile(pemFile);
        var all = new X509Certificate2Collection();
        all.ImportFromPemFile(pemFile);
        // Windows serves only with a key that has come through this format.
        return [X509CertificateLoader.LoadPkcs12(withKey.Export(X509ContentType.Pkcs12), null), .. all.Skip(1)];
    }

    static string Keep(string path, Func<string> make)
    {
        // An emptied key file must not open the server to those without a key.
        if (!File.Exists(path) || string.IsNullOrWhiteSpace(File.ReadAllText(path))) OwnerOnlyFile.Write(path, Encoding.ASCII.GetBytes(make()));
        return path;
    }

    // Games know it by its public key alone, so its name and dates do not matter.
    static string NewCertificate()
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        using X509Certificate2 certificate = new CertificateRequest("CN=Vantor server", key, HashAlgorithmName.SHA256)
            .CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddYears(30));
        return $"{certificate.ExportCertificatePem()}\n{key.ExportPkcs8PrivateKeyPem()}\n";
    }
}
