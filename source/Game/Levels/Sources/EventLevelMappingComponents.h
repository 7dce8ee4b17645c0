#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

// Components that tell which assets an event uses as its own levels.
namespace Tarrowby {

class EventLevelMappingComponent : public DataAsset, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }
    virtual void Initialize() {}

    // The name of the level's asset.
    virtual std::string GetLevelMapping(int32_t levelId) = 0;
    // Sets the name of the level's asset, for tools that force a level.
    virtual void SetLevelMapping(int32_t levelId, const std::string &levelName) = 0;

    static void Describe(TypeDescription<EventLevelMappingComponent> type);

private:
    Norvex::IEventModel *eventModel = nullptr;
};

// Takes each level from its pool of variants: the next one each time that the event is played through.
class LevelPoolMappingComponent : public EventLevelMappingComponent {
public:
    static constexpr std::string_view LEVEL_MAPPING = "levelMapping";

    // Never fails: if the event has no level, this is logged, and the name of a standard level is returned.
    std::string GetLevelMapping(int32_t levelId) override;
    // Sets the name in the event's configuration. Does nothing if that has no LEVEL_MAPPING.
    void SetLevelMapping(int32_t levelId, const std::string &levelName) override;

    static void Describe(TypeDescription<LevelPoolMappingComponent> type);

protected:
    // The level's name, or empty if there is none.
    virtual std::string ChooseLevel(int32_t levelId);
};

// Lets the event itself choose each level, at random.
class RandomLevelPoolMappingComponent final : public LevelPoolMappingComponent {
public:
    static void Describe(TypeDescription<RandomLevelPoolMappingComponent> type);

protected:
    std::string ChooseLevel(int32_t levelId) override;
};

}
