/*
 * Checks that assets survive being written to bytes and read back, and that loading copes with
 * held, damaged, replaced and outdated files. Most tests encode the graph that Sample builds, then
 * read it through AssetFile directly or by name through Assets. Tests that go by name first put a
 * file in place with WriteContent, and those that expect trouble collect the reports with
 * TakeErrors.
 */
namespace Vantor.Engine.Tests;

public sealed class AssetFileTests : SceneTest
{
    /// <summary>
    /// Builds a new graph on each call, so two encodings can be compared byte for byte. Both nodes
    /// share one mesh, while only the first has a material made here; the second's is itself a
    /// loaded asset.
    /// </summary>
    static SampleDefinition Sample()
    {
        var root = Node.Dormant("Model");
        var material = new Material(Shader.Find("Vantor/Plain")) { Queue = 2100 };
        material.Properties.Set("_BaseColor", Color.Red);
        Mesh box = Shapes.Box(Vector3.One);
        new Node("A", root) { LocalPosition = Vector3.UnitY }.Add(new MeshRenderer { Mesh = box, Material = material });
        new Node("B", root).Add(new MeshRenderer { Mesh = box, Material = Assets.Load<Material>("Materials/Basic/Plain") });
        // Child 1 is node B, so the panel refers to a node within its own template.
        root.Add(new SamplePanel { lamps = [root.Child(1)] });
        return new SampleDefinition
        {
            limit = 2, steps = [new() { grip = 9 }, null], table = { ["a"] = [1, 2] },
            model = new Template(root), picture = Texture.Solid(Color.Blue),
        };
    }

    [Fact]
    public void EverythingInAnAssetComesBackAndWhatWasSharedStillIs()
    {
        byte[] bytes = AssetFile.Encode(Sample());
        var read = (SampleDefinition)AssetFile.Decode(bytes);
        Node model = read.model.Instantiate();
        List<MeshRenderer> parts = model.FindAllInChildren<MeshRenderer>();
        Assert.Equal((2f, 9f, 2f, (Color32)Color.Blue), (read.limit, read.steps[0].grip, read.table["a"][1], read.picture.At(0, 0)));
        Assert.Equal((Color.Red, 2100, 1f),
            (parts[0].Material.Properties.GetColor("_BaseColor"), parts[0].Material.Queue, parts[0].Node.Position.Y));
        Assert.Equal(Shapes.Box(Vector3.One).ReadPositions(), parts[0].Mesh.ReadPositions());
        // One mesh went in twice and must come back as one object, not as two equal ones.
        Assert.Same(parts[0].Mesh, parts[1].Mesh);
        Assert.Same(Assets.Load<Material>("Materials/Basic/Plain"), parts[1].Material);
        Assert.Same(parts[1].Node, model.Get<SamplePanel>().lamps[0]);
        // The second graph shares no node or mesh with the first, so the bytes must depend on
        // content alone.
        Assert.Equal(bytes, AssetFile.Encode(Sample()));
    }

    sealed class Rows : Asset
    {
        /// <summary>
        /// A byte and a bool beside a four-byte float leave unused bytes in each row.
        /// </summary>
        public (byte Kind, (float Size, bool Lit) Lamp)[] rows = new (byte, (float, bool))[2];
    }

    [Fact]
    public void PaddingInsideStructsNeverReachesTheFile()
    {
        Rows clean = new(), dirty = new();
        System.Runtime.InteropServices.MemoryMarshal.AsBytes(dirty.rows.AsSpan()).Fill(0xAB);
        foreach (var rows in new[] { clean.rows, dirty.rows })
        {
            // Setting field by field leaves 0xAB in the gaps of the dirty rows; assigning whole
            // rows could overwrite them.
            for (int i = 0; i < rows.Length; i++) (rows[i].Kind, rows[i].Lamp.Size, rows[i].Lamp.Lit) = (7, 1.1f, true);
        }
        Assert.Equal(AssetFile.Encode(clean), AssetFile.Encode(dirty));
        Assert.Equal(clean.rows, ((Rows)AssetFile.Decode(AssetFile.Encode(dirty))).rows);
    }

    [Theory, InlineData("Held.asset"), InlineData("Held.json")]
    public void AFileThatAVirusScannerHoldsIsWaitedFor(string name)
    {
        string file = WriteContent(name, "{ \"limit\": 2 }");
        // The binary case replaces the JSON text just written; both give a limit of 2.
        if (name.EndsWith(AssetFile.Ending)) AssetFile.Write(file, Sample());
        var held = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.None);
        // Lets go from another thread after 200 ms, while the load below is already under way.
        Task.Delay(200).ContinueWith(_ => held.Dispose());
        Assert.Equal(2f, Assets.Load<SampleDefinition>("Held").limit);
    }

    [Fact]
    public void WhatWasPreloadedIsWhatLoadAnswers()
    {
        AssetFile.Write(WriteContent("Early.asset", ""), Sample());
        Assert.Same(Assert.Single(Assets.Preload("Early")), Assets.Load<SampleDefinition>("Early"));
    }

    [Fact]
    public void APictureStaysInItsFileUntilItIsReadOrEdited()
    {
        var picture = new Texture(128, 128);
        picture.Edit<Color32>().Fill(Color.Red);
        string file = WriteContent("Picture.asset", "");
        AssetFile.Write(file, picture);
        Texture Load() => (Texture)AssetFile.Read(file);

        // Four separate reads, since touching a picture fetches its pixels and each check needs an
        // untouched one.
        Texture read = Load(), edited = Load(), late = Load(), copied = Load();
        Assert.Equal((Color32)Color.Red, read.At(0.5f, 0.5f));
        // Edits only the first row; the middle must still come out red from the file.
        edited.EditRows<Color32>(0, 1).Fill(Color.Blue);
        Assert.Equal(((Color32)Color.Blue, (Color32)Color.Red), (edited.At(0, 0), edited.At(0.5f, 0.5f)));
        Assert.Equal(File.ReadAllBytes(file), AssetFile.Encode(copied));

        // The bytes stay the same, but the new write time alone must make the unread picture come
        // out clear and report an error.
        File.SetLastWriteTimeUtc(file, DateTime.UtcNow.AddDays(-1));
        Assert.Equal((Color32)Color.Clear, late.At(0.5f, 0.5f));
        Assert.Contains("Picture.asset", Assert.Single(TakeErrors()));
    }

    [Fact]
    public void ADamagedFileIsReportedAndAnswersNone()
    {
        byte[] good = AssetFile.Encode(Sample());
        byte[] flipped = [.. good];
        flipped[good.Length / 2] ^= 4;
        // Empty, cut to five bytes, one byte short, one bit changed at full length, and foreign
        // text.
        foreach (byte[] bytes in new[] { [], good[..5], good[..^1], flipped, "not an asset at all"u8.ToArray() })
        {
            File.WriteAllBytes(WriteContent("Broken.asset", ""), bytes);
            Assert.Empty(Assets.Preload("Broken", "Missing"));
            Assert.Null(Assets.Load<SampleDefinition>("Broken"));
            // Just one error for both loads: neither the missing name nor the second attempt adds
            // another.
            Assert.Contains("Broken.asset", Assert.Single(TakeErrors()));
        }
    }

    [Fact]
    public void AFileFromBeforeADefaultChangedIsStaleButStillLoads()
    {
        byte[] bytes = AssetFile.Encode(new Rows());
        string file = Path.Combine(Scratch, "Rows.asset");
        File.WriteAllBytes(file, bytes);
        Assert.True(AssetFile.IsCurrent(file));

        // Changes one bit of the stored defaults value, as if the type had had other defaults when
        // the file was written.
        bytes[bytes.AsSpan().IndexOf(BitConverter.GetBytes(StoredTypes.DefaultsOf(typeof(Rows))))] ^= 1;
        // The checksum at offset 4 covers everything from offset 8, so it must be renewed after
        // the change, or the file would count as damaged instead of stale.
        BitConverter.TryWriteBytes(bytes.AsSpan(4), AssetFile.Checksum(bytes.AsSpan(8)));
        File.WriteAllBytes(file, bytes);
        Assert.False(AssetFile.IsCurrent(file));
        Assert.IsType<Rows>(AssetFile.Read(file));
    }
}
