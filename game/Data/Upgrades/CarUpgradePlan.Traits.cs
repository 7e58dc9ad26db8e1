/*
 * Decides which parts a car is offered, from a few traits read once from its definition. Build
 * makes one Traits for a car and asks the two PartIds overloads for each cell: one by slot, for
 * parts that do not depend on induction, the other by engine path. The private properties choose
 * the parts that differ between cars, and the lists take in their results. Pack then looks the ids
 * up and merges them, so the order within a list matters.
 */
namespace Vantor.Data;

public sealed partial class CarUpgradePlan
{
    /// <summary>What a car is, and so which parts go into each cell of its ladder. The first part of a list heads the package.</summary>
    public readonly struct Traits(CarDefinition car)
    {
        /// <summary>
        /// The fields are filled when the struct is made, so a later change to the car does not
        /// reach them.
        /// </summary>
        public readonly DrivetrainLayout Layout = car.Drivetrain;
        public readonly bool FactoryTurbo = VehicleTraitResolver.FactoryInduction(car) == CarInductionType.Turbocharged;
        public readonly bool Rotary = VehicleTraitResolver.IsRotary(car);
        public readonly bool HighCam = car.HasHighCam;
        public readonly bool Light = VehicleTraitResolver.IsLightweight(car);
        public readonly bool Heavy = VehicleTraitResolver.IsHeavyHighPower(car);
        public readonly bool TwinTurbo = VehicleTraitResolver.IsTwinTurbo(car);

        public bool Fwd => Layout == DrivetrainLayout.FWD;
        public bool Awd => Layout == DrivetrainLayout.AWD;
        public bool Rwd => Layout == DrivetrainLayout.RWD;

        /// <summary>
        /// The order of the tests is a ranking: a rotary car gets its own part even if HighCam is
        /// also true.
        /// </summary>
        string Cams => Rotary ? "street_port" : HighCam ? "valve_springs_i" : "mild_camshafts_i";
        /// <summary>
        /// Rotary is again tested first; of the other cars, being heavy or having a factory turbo
        /// is enough for the stroker kit.
        /// </summary>
        string Displacement => Rotary ? "bridge_port" : Heavy || FactoryTurbo ? "stroker_kit" : "bore_up_kit";
        /// <summary>
        /// A car that left the factory with a turbo gets an upgrade at level 2, and any other a
        /// conversion.
        /// </summary>
        string FirstTurbo => FactoryTurbo ? "small_turbo_upgrade_i" : "turbo_conversion_i";
        /// <summary>
        /// Here TwinTurbo outranks Rotary, so a rotary car with twin turbos gets the sequential
        /// control.
        /// </summary>
        string LastTurbo => TwinTurbo ? "sequential_twin_turbo_control" : Rotary ? "single_turbo_conversion" : "twin_scroll_turbo_system";

        /// <summary>
        /// An array, because it adds one part or two. It opens the natural path's level 3, so its
        /// first id heads that package; on the other two paths it closes the list and is only
        /// absorbed.
        /// </summary>
        string[] Head =>
            Rotary ? ["upgraded_apex_seals"] : HighCam ? ["high_rpm_valve_train_ii"] : ["ported_cylinder_head", "high_lift_camshafts_ii"];

        /// <summary>
        /// Layout is tested before weight, so Light matters only for a car that is neither front-
        /// nor all-wheel drive.
        /// </summary>
        string StreetDifferential =>
            Fwd ? "front_helical_lsd_i" : Awd ? "center_differential_controller_i" : Light ? "one_way_lsd" : "mechanical_lsd_i";

        /// <summary>
        /// The two-way part needs rear-wheel drive together with Light or Rotary. A light
        /// front-wheel-drive car therefore gets racing_lsd_ii, as does a rear-wheel-drive car with
        /// neither trait.
        /// </summary>
        string RacingDifferential => Awd ? "active_torque_split_ii" : Rwd && (Light || Rotary) ? "two_way_lsd" : "racing_lsd_ii";

        /// <summary>A null in a list is a part that this car does not get.</summary>
        internal string?[] PartIds(UpgradeSlot slot, int level) => (slot, level) switch
        {
            (UpgradeSlot.Engine, 1) => ["high_flow_air_filter_i", "smooth_intake_pipe_i", If(FactoryTurbo, "compressor_bypass_delete")],

            (UpgradeSlot.Tuning, 1) =>
                [Rotary ? "rotary_ignition_upgrade" : "racing_spark_plugs", "ignition_coils_i", "lightweight_crank_pulley_i"],
            (UpgradeSlot.Tuning, 2) => ["ecu_remap_i", "oil_cooler_i"],
            (UpgradeSlot.Tuning, 3) => ["custom_ecu_tune_iii", "ecu_remap_ii", "baffled_oil_pan"],
            (UpgradeSlot.Tuning, 4) => ["standalone_ecu_iv", "full_cooling_system_ii"],

            (UpgradeSlot.Drivetrain, 1) => ["factory_lsd_setup", "lightweight_flywheel_i", "short_shifter", "reinforced_clutch_i"],
            (UpgradeSlot.Drivetrain, 2) => [StreetDifferential, "reinforced_clutch_ii"],
            (UpgradeSlot.Drivetrain, 3) =>
                [RacingDifferential, "racing_clutch_and_flywheel_ii", "close_ratio_gearset_i", If(Fwd, "reinforced_driveshafts_ii")],
            (UpgradeSlot.Drivetrain, 4) =>
            [
                "racing_differential_iii", "built_racing_gearbox_ii",
                If(Awd, "reinforced_transfer_case"), If(Rwd, "carbon_driveshaft"), If(Heavy, "gearbox_oil_cooler"),
            ],

            (UpgradeSlot.Suspension, 1) => ["front_tower_bar_i", "lower_chassis_brace_i"],
            (UpgradeSlot.Suspension, 2) => ["sports_dampers_i", "anti_roll_bars_i", "suspension_bushings_i"],
            (UpgradeSlot.Suspension, 3) =>
                Fwd ? ["front_subframe_reinforcement"] : ["full_bushing_set_ii", If(Light, "rear_chassis_brace")],
            (UpgradeSlot.Suspension, 4) => ["full_chassis_reinforcement_ii"],

            (UpgradeSlot.Brakes, 1) => ["racing_brake_pads_i", "high_temperature_brake_fluid"],
            (UpgradeSlot.Brakes, 2) => ["braided_brake_lines_i", "larger_brake_rotors_i", If(Heavy, "brake_master_cylinder_ii")],
            (UpgradeSlot.Brakes, 3) => ["big_brake_calipers_ii"],
            (UpgradeSlot.Brakes, 4) => ["endurance_brake_kit"],
            _ => [],
        };

        /// <summary>
        /// Level 1 gives an empty list because the engine's first level is shared by the paths and
        /// comes from the slot overload. The two overloads must stay in step with FirstPathLevel: a
        /// level filled in both would give the engine two cells that fit the same path.
        /// </summary>
        internal string?[] PartIds(InductionPath path, int level) => (path, level) switch
        {
            (InductionPath.Natural, 2) => [Cams, "cold_air_intake_ii", "large_throttle_body_i"],
            (InductionPath.Natural, 3) =>
                [.. Head, "large_intake_manifold_ii", "intake_manifold_i", If(HighCam, "variable_valve_controller")],
            (InductionPath.Natural, 4) =>
                ["individual_throttle_bodies", "high_compression_engine", "forged_engine_internals", Displacement],

            (InductionPath.Supercharger, 2) => ["supercharger_kit_i", "intercooler_i", Cams],
            (InductionPath.Supercharger, 3) => ["supercharger_upgrade_ii", "supercharger_pulley_i", "fuel_pump_and_injectors_i", .. Head],
            (InductionPath.Supercharger, 4) => ["full_supercharger_kit_ii", "fuel_system_ii", "forged_engine_internals", Displacement],

            (InductionPath.Turbo, 2) => [FirstTurbo, "intercooler_i", Cams],
            (InductionPath.Turbo, 3) => ["large_turbo_upgrade_ii", "boost_controller_i", "fuel_pump_and_injectors_i", .. Head],
            (InductionPath.Turbo, 4) => [LastTurbo, "fuel_system_ii", "forged_engine_internals", Displacement],
            _ => [],
        };

        /// <summary>
        /// The null keeps a conditional part inside the list expression; Pack drops it later.
        /// </summary>
        static string? If(bool applies, string partId) => applies ? partId : null;
    }
}
