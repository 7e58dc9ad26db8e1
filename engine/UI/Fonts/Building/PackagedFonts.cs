using System.Reflection.PortableExecutable;

namespace Vantor.Engine.UI;

/// <summary>
/// Takes a font file out of the package that brings Inter, so that no font of someone else's lies in the repository.
/// The build copies the package's library beside the program; it is read as data and never run.
/// </summary>
static class PackagedFonts
{
    const string Library = "Inter.fonts";

    /// <summary>Null when the package has no file of that name.</summary>
    public static byte[]? Read(string name)
    {
        using var image = new PEReader(File.OpenRead(Path.Combine(AppContext.BaseDirectory, Library)));
        var resources = image.GetSectionData(image.PEHeaders.CorHeader!.ResourcesDirectory.RelativeVirtualAddress);

        // The one resource: its length; the length of a table; a version; the table of name, offset and size; the files.
        using var reader = new BinaryReader(new MemoryStream([.. resources.GetContent()]));
        reader.ReadInt32();
        long files = reader.ReadInt32() + reader.BaseStream.Position;
        reader.ReadInt32();
        for (int left = reader.ReadInt32(); left > 0; left--)
        {
            var (path, offset, size) = (reader.ReadString(), reader.ReadInt32(), reader.ReadInt32());
            if (Path.GetFileName(path) != name) continue;
            reader.BaseStream.Position = files + offset;
            return reader.ReadBytes(size);
        }
        return null;
    }
}
