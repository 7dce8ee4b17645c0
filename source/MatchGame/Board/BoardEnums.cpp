/*
 * Pairs enumerators of the board with their names as text. Each table sits in a namespace of its
 * own, where the alias KeyType tells the shared KEY macro which enumeration it is working for; in
 * a common namespace, the aliases would clash. The text is the enumerator's own spelling, so
 * renaming one also changes its name in the table. A new enumerator gets no name here until it has
 * a KEY entry.
 */
#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/BreakContext.h"
#include "MatchGame/Board/Directions.h"

#include "Foundation/Describe.h"

// The names of the board's enumerations, as files and configuration use them.
namespace MatchGame {

using PropertyKey = Properties::Key;
using FieldKey = BlockDataField::Key;
using VariableKey = Variables::Key;
using Side = Directions::Key;

// Makes a pair of text and value: in PropertyNames, KEY(Movable) becomes {"Movable",
// PropertyKey::Movable}. KeyType is looked up where the macro is used, so the alias must come
// before the table.
#define KEY(name) {#name, KeyType::name}

namespace PropertyNames {
using KeyType = PropertyKey;
// Each entry must be an enumerator of PropertyKey, or the file doesn't compile.
DESCRIBED_ENUM(PropertyKey, "MatchGame.Properties.Key", KEY(None), KEY(Movable), KEY(MovableObjectMovers),
               KEY(Matchable), KEY(PassThrough), KEY(Breakable), KEY(BreakableBreaker), KEY(BreakableBooster),
               KEY(BreakableSingle), KEY(BreakableTap), KEY(BreakableTrigger), KEY(BreakableFromOtherDepth),
               KEY(VariantAny), KEY(VariantRandom), KEY(Direction), KEY(Shuffleable), KEY(UseMasking),
               KEY(BreakNeighbors), KEY(BreakOtherDepth), KEY(BreakCadence), KEY(BreakAtEveryGridPos),
               KEY(ProtectOnBreak), KEY(Immortal), KEY(Comboable), KEY(HasModifier), KEY(InterceptDepth),
               KEY(CollectGoalEachStack), KEY(SetSecondaryGoals), KEY(DisableCollectGoal), KEY(SpecialBlock),
               KEY(BreakableLavaCake), KEY(DiagonalPriority), KEY(UniqueVariants), KEY(SpawnScore), KEY(BreakScore),
               KEY(IsBlocked), KEY(IsBlockedButInteractable), KEY(BreakableSeeker), KEY(BreakableRainbow),
               KEY(BreakableHider), KEY(BreakableLiquid), KEY(Harvestable), KEY(DisableTargeting), KEY(Unused),
               KEY(MultiHitter), KEY(IdleAnimsDisabled), KEY(BreakableTappable), KEY(ProtectOnInstigator),
               KEY(InterceptEmpty), KEY(BreakCadenceInstigatorBreakProtect), KEY(BreakCadenceMatchBreakProtect),
               KEY(IsTileBlocked), KEY(BreakWithInstigatorVariant))
}
namespace FieldNames {
using KeyType = FieldKey;
// Direction is also a property key. KeyType makes this one FieldKey::Direction, so the two don't
// mix.
DESCRIBED_ENUM(FieldKey, "MatchGame.BlockDataField.Key", KEY(PortalId), KEY(SequenceId), KEY(FactoryId), KEY(Origin),
               KEY(NoShuffle), KEY(SpawnZone), KEY(RandomId), KEY(Distance), KEY(Interval), KEY(Delay), KEY(Active),
               KEY(SetId), KEY(GoalCount), KEY(CurrentGoalCount), KEY(RandomSubvariant), KEY(NextSpawnZone),
               KEY(OrderId), KEY(ModifyTintColor), KEY(CurrentSequenceIndex), KEY(SubType), KEY(GoalContainerId),
               KEY(ScoreOverride), KEY(Direction), KEY(DisplayGoalCount), KEY(AbstractsId), KEY(ModifyBlockTintColor))
}
namespace VariableNames {
using KeyType = VariableKey;
DESCRIBED_ENUM(VariableKey, "MatchGame.Variables.Key", KEY(AllowSwapWithNoBlock), KEY(RandomColorWeightThreshold))
}
namespace SideNames {
using KeyType = Side;
// None is also the name of a property key; here it stands for Side::None.
DESCRIBED_ENUM(Side, "MatchGame.Directions.Key", KEY(None), KEY(N), KEY(S), KEY(E), KEY(W), KEY(NE), KEY(NW), KEY(SE),
               KEY(SW), KEY(Any), KEY(CW), KEY(CCW))
}
namespace DisplayNames {
using KeyType = DisplayType;
DESCRIBED_ENUM(DisplayType, "MatchGame.DisplayType", KEY(Serial), KEY(Parallel), KEY(ParallelInverse), KEY(Switch))
}
namespace BreakNames {
using KeyType = BreakContext::Type;
// The enumeration is nested in BreakContext, and KeyType spares the entries that prefix.
DESCRIBED_ENUM(BreakContext::Type, "MatchGame.BreakContext.Type", KEY(Normal), KEY(Match), KEY(Combo), KEY(Single),
               KEY(Special))
}
namespace VariantTypeNames {
using KeyType = BlockDefinition::VariantType;
DESCRIBED_ENUM(BlockDefinition::VariantType, "MatchGame.BlockDefinition.VariantType", KEY(Default), KEY(Content))
}

#undef KEY

}
