/*
 * Defines the records that describe what stands on an island and the numbers that tell their kinds
 * apart. Map objects hold them through the common base and cast back to the concrete record to
 * read its fields. Most carry a full transform, while the two progress markers carry just a scale,
 * and one of them an offset.
 */
#pragma once

#include "Game/Map/MapLayoutDefinition.h"
#include "Game/UI/Templates/FactoryProductType.h"

// The records from which the things on an island are made.
namespace Tarrowby {

class LevelDefinition;

struct IslandObjectType : FactoryProductType {
    // The marker of where the player is: the airship, or in a BiscaneWalk a pointer.
    static constexpr int32_t PROGRESS_INDICATOR = 0;
    static constexpr int32_t LEVEL_INDICATOR = 10;
    static constexpr int32_t PATH_INDICATOR = 11;
    static constexpr int32_t LANDING_INDICATOR = 20;
    static constexpr int32_t CLOUD = 21;
    static constexpr int32_t LEVEL_UNLOCK_EFFECT = 30;
    static constexpr int32_t SPARKLE_EFFECT = 31;
};

// Being polymorphic, it lets an object test with dynamic_cast whether a record is of the kind it
// can use.
class IIslandObjectData {
public:
    virtual ~IIslandObjectData() = default;
    // An IslandObjectType.
    virtual int32_t ObjectType() const = 0;
};

struct IslandLevelButtonData final : IIslandObjectData {
    int32_t ObjectType() const override { return IslandObjectType::LEVEL_INDICATOR; }
    static void Describe(TypeDescription<IslandLevelButtonData> type);

    int32_t LevelID = 0;
    int32_t Difficulty = 0;
    // The type is written with its namespace because the field has the same name and would
    // otherwise hide it.
    Ref<Tarrowby::LevelDefinition> LevelDefinition;
    TransformDefinition TransformData;
};

struct IslandDotData final : IIslandObjectData {
    int32_t ObjectType() const override { return IslandObjectType::PATH_INDICATOR; }
    static void Describe(TypeDescription<IslandDotData> type);

    int32_t DotID = 0;
    bool IsInvisible = false;
    int32_t LevelID = 0;
    TransformDefinition TransformData;
};

struct LandingPadData final : IIslandObjectData {
    int32_t ObjectType() const override { return IslandObjectType::LANDING_INDICATOR; }
    static void Describe(TypeDescription<LandingPadData> type);

    TransformDefinition TransformData;
};

struct IslandCloudData final : IIslandObjectData {
    int32_t ObjectType() const override { return IslandObjectType::CLOUD; }
    static void Describe(TypeDescription<IslandCloudData> type);

    TransformDefinition TransformData;
};

// Shares its object type with BiscaneWalkPointerData, so that number alone doesn't tell which of
// the two records is present.
struct IslandAirshipData final : IIslandObjectData {
    int32_t ObjectType() const override { return IslandObjectType::PROGRESS_INDICATOR; }
    static void Describe(TypeDescription<IslandAirshipData> type);

    Vector3 Scale = Vector3::One;
};

struct BiscaneWalkPointerData final : IIslandObjectData {
    int32_t ObjectType() const override { return IslandObjectType::PROGRESS_INDICATOR; }
    static void Describe(TypeDescription<BiscaneWalkPointerData> type);

    // Starts at full size, so a record that gives no scale still yields a visible pointer.
    Vector3 Scale = Vector3::One;
    // One unit along negative x unless the record says otherwise.
    Vector3 Offset{-1, 0, 0};
};

}
