/*
 * Hands out arcade materials by key and counts their users. Acquire finds or builds a lease,
 * refreshes its font pages and adds a reference; Release takes one away and destroys the material
 * at zero, so each successful Acquire needs one Release. The renderer also calls EnsurePages
 * before it rewrites a mesh.
 */
using Vantor.Rendering;

namespace Vantor.UI.Widgets;

public sealed partial class ArcadeTextSdfRenderer
{
    /// <summary>One arcade material for each font, source material and effect, shared by all labels and gone with the last.</summary>
    public sealed class MaterialLease
    {
        static readonly Dictionary<(Font, Material, ArcadeTextEffect), MaterialLease> Cache = [];
        static readonly HashSet<string> MissingShaders = [];
        static readonly ShaderId SdfRangeId = "_ArcadeSdfRange", UvPerDesignId = "_ArcadeUvPerDesign";
        static readonly ShaderId[] PageIds = ["_ArcadeAtlas0", "_ArcadeAtlas1", "_ArcadeAtlas2", "_ArcadeAtlas3"];

        int references;

        MaterialLease(Font font, Material source, ArcadeTextEffect effect, Shader shader)
        {
            (Font, Source, Effect) = (font, source, effect);
            Material = new Material(shader) { Name = $"ArcadeText SDF {effect} / {source.Name}" };
            // Merged before the gold switch is set, or the source's own value could override it.
            // The merge happens only once, at creation.
            Material.Properties.Merge(source.Properties);
            Material.Properties.Set("_ArcadeGold", effect == ArcadeTextEffect.ChromeGold ? 1f : 0f);
        }

        public Font Font { get; }
        public Material Source { get; }
        public Material Material { get; }
        public ArcadeTextEffect Effect { get; }

        public static MaterialLease? Acquire(Font font, Material source, ArcadeTextEffect effect)
        {
            // A material destroyed from outside counts as absent: a new lease takes its place in
            // the cache while old holders keep the dead one.
            if (!Cache.TryGetValue((font, source, effect), out var lease) || !lease.Material.IsAlive())
            {
                // Failing here leaves cache and counts untouched, and the caller keeps the
                // material it has.
                if (LoadShader(effect) is not { } shader) return null;
                Cache[(font, source, effect)] = lease = new MaterialLease(font, source, effect, shader);
            }
            lease.EnsurePages();
            lease.references++;
            return lease;
        }

        public static void Release(MaterialLease? lease)
        {
            if (lease == null || --lease.references > 0) return;

            // Its place may have gone to a new lease after its material was destroyed from outside.
            var key = (lease.Font, lease.Source, lease.Effect);
            if (Cache.GetValueOrDefault(key) == lease) Cache.Remove(key);
            lease.Material.Destroy();
        }

        /// <summary>Binds the pages that the font has now, since a letter's neighbour may lie on any of them.</summary>
        public void EnsurePages()
        {
            // A font whose point size is half of DesignSize has 2 design pixels to a texel; on a
            // page 1024 wide, one design pixel is then 1/2048 of the page.
            float designPerTexel = DesignSize / Font.PointSize;
            Material.Properties.Set(SdfRangeId, designPerTexel * Source.Properties.GetFloat(Font.GradientScaleId));
            Material.Properties.Set(UvPerDesignId, new Vector2(1f / (Font.PageSize * designPerTexel)));
            // Slots without a page get white, and pages after the fourth are not bound, which is
            // why AreNeighbours refuses them.
            for (int page = 0; page < PageIds.Length; page++)
                Material.Properties.Set(PageIds[page], page < Font.Pages.Count ? Font.Pages[page] : Texture.White);
        }

        static Shader? LoadShader(ArcadeTextEffect effect)
        {
            string path = effect == ArcadeTextEffect.LayeredArcade ? "Shaders/ArcadeTextSdfLayered" : "Shaders/ArcadeTextSdfChrome";
            var shader = Assets.Load<Shader>(path);
            // Add is true only the first time, so repeated attempts log each path once.
            if (shader == null && MissingShaders.Add(path)) Log.Error($"{LogTag} Missing or unsupported shader {path}");
            return shader;
        }
    }
}
