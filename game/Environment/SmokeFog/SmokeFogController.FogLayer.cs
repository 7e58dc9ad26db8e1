/*
 * Keeps one ring of long-lived puffs in a particle system of its own, drawn with its own copy of
 * the puff material. Configure sets sizes, motion and radii, ApplyFades turns the radii into
 * shader distances, and Aim sets how many puffs are wanted. Fill scatters that number over the
 * whole ring, while Recycle moves or adds puffs only beyond FadeEnd. Both take places from
 * SpawnPoint, which draws points, seats them on the ground and keeps the roomiest. Configure must
 * come before ApplyFades, and Aim before Fill or Recycle, because the later call reads what the
 * earlier one stored.
 */
namespace Vantor.Environment;

public sealed partial class SmokeFogController
{
    /// <summary>One ring of puffs round the follow node.</summary>
    public sealed class FogLayer
    {
        /// <summary>
        /// A lifetime of 86400 seconds is a whole day, so puffs do not run out by themselves;
        /// Recycle resets the age when it moves one.
        /// </summary>
        const float PuffLifetime = 86400f, ConformRayStartAbove = 200f;
        const int SpawnCandidates = 4;

        /// <summary>New puffs favour the outer ring, and this far to either side of the way ahead.</summary>
        const float ForwardBias = 0.45f, ForwardSpread = 99f;

        static readonly ShaderId DensityId = "_Density", BaseColorId = "_BaseColor", SoftFadeDistanceId = "_SoftFadeDistance";
        static readonly ShaderId CameraFadeNearId = "_CameraFadeNear", CameraFadeFarId = "_CameraFadeFar";
        static readonly ShaderId DistanceFadeStartId = "_DistanceFadeStart", DistanceFadeEndId = "_DistanceFadeEnd";
        static readonly ShaderId SoftFadeEnabledId = "_SoftFadeEnabled", SoftFadeKeyword = "_SOFTFADE_ON";

        /// <summary>
        /// An empty array means that there is no road, and GroundAt then casts rays instead.
        /// </summary>
        readonly Vector3[] road;
        Xorshift random = Chance.NewSource();

        /// <param name="road">
        /// Points along it. Puffs lie as high as the nearest, since the land beside a road has no collider; none where all ground has one.
        /// </param>
        public FogLayer(string name, Node parent, Material puffs, Vector3[] road)
        {
            this.road = road;
            // A copy, because bank and wisps have different radii and so write different fade
            // distances. The controller destroys it.
            Material = puffs.Copy();
            Material.Name = name + "_Mat";
            System = new Node(name, parent).Add(new ParticleSystem
            {
                space = ParticleSpace.World,
                startLifetime = PuffLifetime,
                startRotation = new Vector2(0f, 360f),
                maxScreenSize = 5f,
                sortByDistance = true,
                Material = Material,
            });
        }

        public ParticleSystem System { get; }
        public Material Material { get; }
        public float OuterRadius { get; private set; }

        /// <summary>Metres from the middle at which a puff has faded away, and may be moved unseen.</summary>
        public float FadeEnd { get; private set; }

        public Vector2 Size { get; private set; }
        public int Capacity { get; private set; }
        /// <summary>
        /// Starts at -1, which no target can equal, so the first Aim takes effect even when it asks
        /// for 0 puffs.
        /// </summary>
        public int AppliedTarget { get; private set; } = -1;

        Vector3 Centre => System.Node.Position;

        internal void Configure(
            SmokeFogSettings settings, float outerRadius, int count, Vector2 size, Color colour, Color otherColour, float windFactor)
        {
            Size = size * Math.Max(settings.sizeScale, 0.01f);
            // Puts the smaller number first, so a size entered the wrong way round still gives a
            // proper range.
            System.startSize = new Vector2(Math.Min(Size.X, Size.Y), Math.Max(Size.X, Size.Y));
            (System.startColor, System.otherStartColor) = (colour, otherColour);

            // With the default settings and a wind factor of 1, a puff drifts 0.35 to 1.05 m/s
            // along X, -0.1 to 0.6 along Z, and rises 0.025 to 0.05. The wind factor scales the
            // wind but not the jitter.
            float motion = Math.Max(settings.motionScale, 0f), jitter = motion * Math.Max(settings.windJitter, 0f);
            Vector2 wind = settings.wind * motion * windFactor;
            var (low, high) = (new Vector3(wind.X - jitter, motion * settings.riseSpeed / 2f, wind.Y - jitter),
                new Vector3(wind.X + jitter, motion * settings.riseSpeed, wind.Y + jitter));
            System.velocityOverLife = motion > 1e-4f ? ParticleVector.Between(low, high) : default;
            System.noise = new ParticleNoise(motion * Math.Max(settings.swirlStrength, 0f), 0.02f, motion * 0.03f);
            float spin = motion * Math.Max(settings.spinSpeed, 0f);
            System.spin = new ParticleCurve(-spin, spin);

            Capacity = Math.Max(count, 0);
            OuterRadius = Math.Max(outerRadius, 1f);
            // The end is kept at least 0.02 beyond the start as a share of the radius, and FadeEnd
            // at least 1 m inside OuterRadius. A radius of 160 and an end of 0.93 give 148.8 m,
            // which leaves 11.2 m where puffs can be placed unseen.
            float faded = Math.Max(settings.distanceFadeEnd, settings.distanceFadeStart + 0.02f);
            FadeEnd = Math.Min(OuterRadius * Maths.Clamp01(faded), OuterRadius - 1f);
        }

        internal void ApplyFades(SmokeFogSettings settings, float opacity, bool soft)
        {
            var values = Material.Properties;
            values.Set(DensityId, Math.Clamp(settings.densityBoost, 0.05f, 5f));
            ShowOpacity(opacity);
            // Far stays at least 0.01 above near, so the two never coincide.
            float near = Math.Max(settings.cameraFadeNear, 0f), far = Math.Max(settings.cameraFadeFar, near + 0.01f);
            values.Set(CameraFadeNearId, near);
            values.Set(CameraFadeFarId, far);
            values.Set(SoftFadeDistanceId, Math.Max(settings.softFadeDistance, 0.1f));

            // Uses FadeEnd and OuterRadius from Configure. The start is held beyond the camera
            // fade and at least 1 m before the end: a radius of 160 gives 88 to 148.8 m.
            float end = Math.Max(FadeEnd, 1f), start = OuterRadius * Math.Min(settings.distanceFadeStart, settings.distanceFadeEnd);
            values.Set(DistanceFadeStartId, Math.Min(Math.Max(start, far), end - 1f));
            values.Set(DistanceFadeEndId, end);
            soft &= settings.softFadeDistance > 0.05f;
            values.Set(SoftFadeEnabledId, soft ? 1f : 0f);
            Material.SetKeyword(SoftFadeKeyword, soft);
        }

        internal void ShowOpacity(float opacity)
        {
            // Replaces only the alpha; the material's own red, green and blue stay.
            Material.Properties.Set(BaseColorId, Material.Properties.GetColor(BaseColorId) with { A = opacity });

            // Clear air is not worth the triangles.
            System.ForcedOff = opacity <= 0.001f;
        }

        /// <summary>Says how many puffs there shall be.</summary>
        internal void Aim(float intensity, int capacity)
        {
            Capacity = Math.Max(capacity, 0);
            int target = Maths.RoundToInt(intensity * Capacity);
            // Called every frame, so an unchanged number must cost nothing and leave the particle
            // system alone.
            if (target == AppliedTarget) return;
            AppliedTarget = target;
            System.maxParticles = Math.Max(target + 4, 1);
            // Recycle returns at once when the target is 0, so the puffs still in the air have to
            // be removed here.
            if (target < 1) System.Clear();
        }

        /// <summary>Spreads all puffs anew, also close by.</summary>
        internal void Fill(SmokeFogSettings settings)
        {
            System.Clear();
            // Passing the running number as the count of placed puffs spaces a new puff from those
            // already laid in this fill. With no direction given, the ring is filled evenly all
            // round.
            for (int puff = 0; puff < AppliedTarget; puff++) Emit(SpawnPoint(settings, settings.innerRadius, null, puff));
        }

        /// <summary>Brings what was left behind to the far side of the ring, and adds what is missing there.</summary>
        internal void Recycle(SmokeFogSettings settings, Vector3 ahead)
        {
            if (AppliedTarget < 1) return;
            var puffs = System.Particles;
            // Puffs above the target, after the intensity was lowered for instance. They go only
            // once they are beyond FadeEnd, so the mist thins without visible gaps.
            int excess = puffs.Length - AppliedTarget;
            float reach = settings.conformPuffsToGround ? Math.Max(settings.conformWindow, 0f) : HalfBand(settings);
            // Height off the centre at which a faded puff is fetched back even inside OuterRadius.
            // Defaults give 7 + 40 = 47 m; without seating on the ground it is 7 + 20 = 27 m.
            float highest = HalfBand(settings) + Math.Max(reach + 10f, 20f);
            for (int i = 0; i < puffs.Length; i++)
            {
                ref var puff = ref puffs[i];
                var offset = puff.Position - Centre;
                float away = offset.XZ.Length();
                // Nearer puffs can be seen, so they are left where they are, however high or low
                // they lie.
                if (away < FadeEnd) continue;
                if (excess > 0)
                {
                    puff.Lifetime = 0f;
                    excess--;
                }
                else if (away > OuterRadius || Math.Abs(offset.Y) > highest)
                {
                    // Its own index is left out, or the puff would shun the place it is just
                    // leaving.
                    puff.Position = SpawnPoint(settings, FadeEnd, ahead, puffs.Length, i);
                    (puff.Age, puff.Lifetime) = (0f, PuffLifetime);
                    (puff.Size, puff.Rotation) = (random.Range(Size.X, Size.Y), 360f * random.Next01());
                }
            }
            // Makes up a shortfall at once, but only in the faded rim, so a raised target shows
            // gradually as the camera moves on.
            for (int count = System.Count; count < AppliedTarget; count++) Emit(SpawnPoint(settings, FadeEnd, ahead, count));
        }

        /// <summary>
        /// A negative thickness counts as 0. The default of 14 gives 7 m above and below the
        /// middle.
        /// </summary>
        static float HalfBand(SmokeFogSettings settings) => Math.Max(settings.bandThickness, 0f) / 2f;

        void Emit(Vector3 position) => System.Emit(System.NewParticle() with { Position = position });

        /// <summary>Of a few places the one that lies farthest from the first puffs.</summary>
        Vector3 SpawnPoint(SmokeFogSettings settings, float inner, Vector3? ahead, int placed, int except = -1)
        {
            Vector3? best = null;
            // Below any squared distance, so the first place that can be seated wins at least for
            // the moment. On equal room the earlier one stays.
            float widest = -1f;
            for (int tries = 0; tries < SpawnCandidates; tries++)
            {
                var place = PointInRing(settings, inner, ahead);
                if (!Seat(settings, ref place)) continue;
                float room = RoomAround(place, placed, except);
                if (room > widest) (best, widest) = (place, room);
            }
            if (best is { } chosen) return chosen;
            // When the ground rejected every candidate, one more point is used whatever Seat says,
            // so the number of puffs still comes out right. If Seat refuses, the point keeps its
            // height within the band.
            var last = PointInRing(settings, inner, ahead);
            Seat(settings, ref last);
            return last;
        }

        /// <summary>
        /// Squared distance on the flat to the nearest of the first placed puffs, which saves the
        /// roots since only the order matters. With nothing to compare it gives float.MaxValue.
        /// </summary>
        float RoomAround(Vector3 place, int placed, int except)
        {
            float nearest = float.MaxValue;
            var puffs = System.Particles;
            for (int i = 0; i < Math.Min(placed, puffs.Length); i++)
                if (i != except) nearest = Math.Min(nearest, Vector2.DistanceSquared(puffs[i].Position.XZ, place.XZ));
            return nearest;
        }

        Vector3 PointInRing(SmokeFogSettings settings, float inner, Vector3? ahead)
        {
            // Keeps the inner edge inside the outer one, so the difference of squares below cannot
            // turn negative for an ordinary radius.
            inner = Math.Clamp(inner, 0f, Math.Max(OuterRadius - 0.01f, 0.01f));
            float outward = random.Next01();
            // Pulls the draw outwards: 0 becomes 0.45, 0.5 becomes 0.725, and 1 stays 1.
            if (ahead != null) outward += (1f - outward) * ForwardBias;
            float heading = ahead is { } way ? Turn.Heading(way) + ForwardSpread * random.NextSigned() : 360f * random.Next01();
            float height = HalfBand(settings) * random.NextSigned();
            // The root spreads puffs evenly over the area; a plain draw would crowd them in the
            // middle. From 4 to 160 m a draw of 0.25 gives about 80 m. For recycling from 148.8 m
            // the lowest draw, 0.45, gives about 153.9 m.
            float radius = MathF.Sqrt(inner * inner + (OuterRadius * OuterRadius - inner * inner) * Maths.Clamp01(outward));
            return Centre + Turn.AboutUp(heading).Forward * radius + Vector3.Up * height;
        }

        /// <summary>False where the ground rises out of the mist.</summary>
        bool Seat(SmokeFogSettings settings, ref Vector3 place)
        {
            // The place keeps its height from PointInRing both here and where no ground is found;
            // either counts as seated.
            if (!settings.conformPuffsToGround) return true;
            float window = Math.Max(settings.conformWindow, 0f);
            if (GroundAt(settings, place, window) is not { } ground) return true;
            // Returns before touching the place, which SpawnPoint relies on for its last resort.
            if (ground > Centre.Y + window) return false;
            // Ground at 10 with the default settings puts the puff between 6 and 20.
            place.Y = ground + settings.bandHeightAboveGround + HalfBand(settings) * random.NextSigned();
            return true;
        }

        float? GroundAt(SmokeFogSettings settings, Vector3 place, float window)
        {
            if (road.Length > 0) return NearestRoadPoint(place).Y;
            var start = place with { Y = Centre.Y + ConformRayStartAbove };
            // The ray starts 200 m above the centre, so it also meets hills, and ends window + 4 m
            // below it: 34 m with the default window.
            bool hits = Physics.Raycast(start, Vector3.Down, out var hit, window + ConformRayStartAbove + 4f, settings.groundMask);
            return hits ? hit.Point.Y : null;
        }

        Vector3 NearestRoadPoint(Vector3 place)
        {
            // Needs at least one point, which GroundAt checks first. Height counts in the distance
            // too, and the first of equally near points is kept.
            var (nearest, least) = (road[0], float.MaxValue);
            foreach (var point in road)
            {
                float squared = Vector3.DistanceSquared(point, place);
                if (squared < least) (nearest, least) = (point, squared);
            }
            return nearest;
        }
    }
}
