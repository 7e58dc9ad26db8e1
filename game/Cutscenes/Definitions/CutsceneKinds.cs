/*
 * Names the choices that cutscene steps and staged extras are written with; the filming code also
 * relies on the order of some members.
 */
namespace Vantor.Cutscenes;

public enum CutsceneStepKind { Dialogue, Wait, Goto, Camera, CarMove, MapReveal, Lights, Dim, Sound, CarFx, Freeze, Music, Overlay }

public enum CutsceneLocation { Garage, Map }

public enum CutsceneShotKind { Orbit, RoadPad, Planted, SitePlanted }

/// <summary>
/// CutsceneCamera subtracts 1 to turn Extra1 to Extra6 into actors (4 becomes 3), so both enums
/// must keep these runs aligned.
/// </summary>
public enum CutsceneFocus { Player, Rival1, Pair, Site, Extra1, Extra2, Extra3, Extra4, Extra5, Extra6, NamedPair }

public enum CutsceneActor { Player, Rival1, Rival2, Extra1, Extra2, Extra3, Extra4, Extra5, Extra6 }

public enum CutsceneEase { InOut, Linear, Out, In, OutBack }

public enum CutsceneDamageZone { None, Front, Rear, Left, Right }

public enum CutsceneSoundRole { Effect, StingHit, StingReveal, StingComic, Button }

public enum CutsceneCarFx { Rev, Pop, EngineOn, EngineOff }

public enum CutsceneOverlayKind { SpeedLines, Snow }

public enum CutsceneExtraEngine { Auto, On, Off }
