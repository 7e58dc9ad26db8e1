/*
 * Merges the catalogue parts of one cell into a single part. Add sums their modifiers by stat and
 * combines their induction sound as the parts come in. ComputeTargets reads Signature and
 * GroupTotal from the finished packages, and Level then calls Build, which scales a copy of the
 * sums to the targets and, for an engine path, shifts power between the low and the top end.
 */
using Vantor.Audio;
using Stat = Vantor.Data.VehicleUpgradeStat;

namespace Vantor.Data;

public sealed partial class CarUpgradePlan
{
    /// <summary>The parts of one cell, which the player buys as one under the name of the first.</summary>
    internal sealed class Package
    {
        /// <summary>
        /// Sizes the arrays by the number of LongRaceShiftSpeed, so a stat with a higher number
        /// would fall outside them in Add.
        /// </summary>
        const int StatCount = (int)Stat.LongRaceShiftSpeed + 1;

        readonly List<VehicleUpgradeDefinition> included = [];
        readonly float[] modifiers = new float[StatCount];
        ForcedInductionAudioModifier audio;

        public Package(VehicleUpgradeDefinition headline)
        {
            Headline = headline;
            Add(headline);
        }

        public VehicleUpgradeDefinition Headline { get; }
        /// <summary>
        /// Depends on the order of the parts, so the same parts in another order count as a
        /// different package.
        /// </summary>
        public string Signature => $"{Headline.Id}+{string.Join('+', included.Select(part => part.Id))}";

        string Description => included.Count == 0
            ? Headline.Description
            : $"{Headline.Description}\nIncludes {string.Join(", ", included.Select(part => part.DisplayName))}.";

        public void Absorb(VehicleUpgradeDefinition part)
        {
            included.Add(part);
            Add(part);
        }

        /// <summary>
        /// Sums the raw points, losses included, so a total can be zero or negative even when some
        /// stats gain.
        /// </summary>
        public float GroupTotal(StatGroup group)
        {
            float total = 0;
            for (int stat = 0; stat < StatCount; stat++)
            {
                if (GroupOf((Stat)stat) == group) total += modifiers[stat];
            }
            return total;
        }

        /// <summary>The part that stands for this package, each group scaled to its target (0 for none).</summary>
        public VehicleUpgradeDefinition Build(ReadOnlySpan<float> targets, float? lowEndShare)
        {
            // A copy, so that GroupTotal goes on reading the unscaled sums.
            float[] points = [.. modifiers];
            bool changed = included.Count > 0 || lowEndShare != null;
            foreach (var group in Groups)
            {
                float total = GroupTotal(group);
                // A total of zero cannot be scaled, and a negative one would turn gains into
                // losses, so such a group keeps its points.
                if (total <= 0 || targets[(int)group] <= 0) continue;
                // A total of 8 with a target of 10 gives 1.25, which also enlarges any losses in
                // the group.
                float scale = targets[(int)group] / total;
                changed |= !Maths.Approximately(scale, 1);
                Scale(points, group, scale);
            }
            // A lone part already at its targets and without a path is handed back as it is, not
            // as a new runtime part.
            if (!changed) return Headline;

            // Comes after the scaling, so that it shares out the levelled total.
            if (lowEndShare is { } share) SplitPower(points, share);
            return VehicleUpgradeDefinition.CreateRuntimeConsolidated(
                Headline, ToModifiers(points), audio, included.Count + 1, Description);
        }

        static void Scale(float[] points, StatGroup group, float scale)
        {
            for (int stat = 0; stat < StatCount; stat++)
            {
                if (GroupOf((Stat)stat) == group) points[stat] *= scale;
            }
        }

        /// <summary>Keeps the total gain in power, and moves it to where in the range the path wants it.</summary>
        static void SplitPower(float[] points, float lowShare)
        {
            // Losses in power are left out, so they stay where they are and do not distort the
            // shares.
            bool IsGain(int stat) => points[stat] > 0 && GroupOf((Stat)stat) == StatGroup.Power;

            float low = 0, top = 0;
            for (int stat = 0; stat < StatCount; stat++)
            {
                if (IsGain(stat)) (IsLowEnd((Stat)stat) ? ref low : ref top) += points[stat];
            }
            // With low 6, top 4 and a share of 0.3, the low end should get 3 and the top 7, so low
            // stats are multiplied by 0.5 and top ones by 1.75. The sum stays 10.
            float wantedLow = (low + top) * lowShare;
            float wantedTop = low + top - wantedLow;
            for (int stat = 0; stat < StatCount; stat++)
            {
                // Neither division can meet a zero: a stat that gains has already added its points
                // to the sum it is divided by.
                if (IsGain(stat)) points[stat] *= IsLowEnd((Stat)stat) ? wantedLow / low : wantedTop / top;
            }
            // An end without any gain has nothing to multiply, so its whole share goes to one
            // stat. Otherwise those points would be lost from the total.
            if (low <= 0) points[(int)Stat.LowSpeedPull] += wantedLow;
            if (top <= 0) points[(int)Stat.HighSpeedPull] += wantedTop;
        }

        static List<VehicleUpgradeModifier> ToModifiers(float[] points)
        {
            List<VehicleUpgradeModifier> list = [];
            for (int stat = 0; stat < StatCount; stat++)
            {
                if (points[stat] != 0) list.Add(new VehicleUpgradeModifier((Stat)stat, points[stat]));
            }
            return list;
        }

        void Add(VehicleUpgradeDefinition part)
        {
            foreach (var modifier in part.Modifiers) modifiers[(int)modifier.stat] += modifier.percentagePoints;
            audio = ForcedInductionAudioModifier.Combine(audio, ForcedInductionAudioResolver.GetUpgradeModifier(part));
        }
    }
}
