#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"

// The components by which an event with a world of its own names its levels.
namespace Tarrowby {

class EventLevelMappingComponent : public DataAsset, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }
    virtual void Initialize() {}

    // The name of the level's asset.
    virtual std::string GetLevelMapping(int32_t levelId) = 0;
    // For tools that force a level.
    virtual void SetLevelMapping(int32_t levelId, const std::string &levelName) = 0;

    static void Describe(TypeDescription<EventLevelMappingComponent> type);

private:
    Norvex::IEventModel *eventModel = nullptr;
};

// Takes levels from pools. Whenever the event has been played through, it goes on to the next level of every pool.
class LevelPoolMappingComponent : public EventLevelMappingComponent {
public:
    static constexpr std::string_view LEVEL_MAPPING = "levelMapping";

    // Never fails: if the event has no level, this is logged, and the name of a standard level is returned.
    std::string GetLevelMapping(int32_t levelId) override;
    // Changes the event's configuration, if that has a mapping.
    void SetLevelMapping(int32_t levelId, const std::string &levelName) override;

    static void Describe(TypeDescription<LevelPoolMappingComponent> type);

protected:
    // Empty if there is no level.
    virtual std::string ChooseLevel(int32_t levelId);
};

// For events that choose their levels themselves, at random.
class RandomLevelPoolMappingComponent final : public LevelPoolMappingComponent {
public:
    static void Describe(TypeDescription<RandomLevelPoolMappingComponent> type);

protected:
    std::string ChooseLevel(int32_t levelId) override;
};

}
