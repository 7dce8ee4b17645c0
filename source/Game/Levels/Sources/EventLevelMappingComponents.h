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

// Each time that the event is played through, it takes the next level of every pool.
class LevelPoolMappingComponent : public EventLevelMappingComponent {
public:
    static constexpr std::string_view LEVEL_MAPPING = "levelMapping";

    // It never fails: where the event has none, that is logged and a standard level is named.
    std::string GetLevelMapping(int32_t levelId) override;
    // In the event's configuration, if that has a mapping.
    void SetLevelMapping(int32_t levelId, const std::string &levelName) override;

    static void Describe(TypeDescription<LevelPoolMappingComponent> type);

protected:
    // Empty where there is none.
    virtual std::string ChooseLevel(int32_t levelId);
};

// The event draws its levels itself.
class RandomLevelPoolMappingComponent final : public LevelPoolMappingComponent {
public:
    static void Describe(TypeDescription<RandomLevelPoolMappingComponent> type);

protected:
    std::string ChooseLevel(int32_t levelId) override;
};

}
