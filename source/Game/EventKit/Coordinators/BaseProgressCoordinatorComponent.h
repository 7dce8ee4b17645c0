#pragma once

#include "Game/EventKit/Coordinators/IProgressCoordinatorComponent.h"

#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class ILevelDataPayload;
class ILevelProgressionManager;
class ProgressEligibilityConfig;
class User;

// The base of all progress coordinators, which turn what the player does into an event's score. They are assets, such
// as those in content/events/shared/coordinators. A ProgressCoordinatorSelectorComponent uses the asset itself, a
// ProgressCoordinatorFactoryComponent copies it.
class BaseProgressCoordinatorComponent : public DataAsset, public IProgressCoordinatorComponent {
public:
    std::string Id() const override { return "abstract"; }
    int32_t PotentialScoreDelta() const override { return 1; }
    // The points for each thing that is counted. Most coordinators read them from the event's settings.
    virtual int32_t DefaultScoreDelta() const { return 1; }
    virtual std::string_view DefaultScoreDeltaDataKey() const { return "default"; }
    void SetData(const BaseProgressCoordinatorDataContext &context) override { data = context.Data; }
    // Whether a win of the current level counts for the event.
    virtual bool CanMakeProgressOnLevelWin() const;

    const Dictionary &Data() const { return data; }
    void SetData(Dictionary value) { data = std::move(value); }
    // Returns defaultValue if the setting is missing or doesn't convert.
    template <typename T>
    T GetData(std::string_view dataName, const std::type_identity_t<T> &defaultValue) const {
        return Norvex::UntypedDictionaryHelper::Get<T>(data, dataName, defaultValue);
    }

    static void Describe(TypeDescription<BaseProgressCoordinatorComponent> type);

protected:
    static ILevelDataPayload &LevelDataPayload();
    static Tarrowby::User &User();
    // May be null.
    static ILevelProgressionManager *LevelProgressionManager();

private:
    Ref<ProgressEligibilityConfig> _progressEligibilityConfig;
    bool latestDefaultProgressionOnly = true;

    Dictionary data;
};

}
