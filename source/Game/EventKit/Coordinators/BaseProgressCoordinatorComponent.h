#pragma once

#include "Game/EventKit/Coordinators/IProgressCoordinatorComponent.h"

#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class ILevelDataPayload;
class ILevelProgressionManager;
class ProgressEligibilityConfig;
class User;

// The base of all coordinators, which designers set up. A selector shares such an asset among its events, a factory
// makes copies. The ready ones are in content/events/shared/coordinators.
class BaseProgressCoordinatorComponent : public DataAsset, public IProgressCoordinatorComponent {
public:
    std::string Id() const override { return "abstract"; }
    int32_t PotentialScoreDelta() const override { return 1; }
    // What one of the things that count is worth: most read it from the settings.
    virtual int32_t DefaultScoreDelta() const { return 1; }
    virtual std::string_view DefaultScoreDeltaDataKey() const { return "default"; }
    void SetData(const BaseProgressCoordinatorDataContext &context) override { data = context.Data; }
    // Whether the level that is played counts.
    virtual bool CanMakeProgressOnLevelWin() const;

    const Dictionary &Data() const { return data; }
    void SetData(Dictionary value) { data = std::move(value); }
    // The default stands for what is missing or does not convert.
    template <typename T>
    T GetData(std::string_view dataName, const std::type_identity_t<T> &defaultValue) const {
        return Norvex::UntypedDictionaryHelper::Get<T>(data, dataName, defaultValue);
    }

    static void Describe(TypeDescription<BaseProgressCoordinatorComponent> type);

protected:
    static ILevelDataPayload &LevelDataPayload();
    static Tarrowby::User &User();
    // May be none.
    static ILevelProgressionManager *LevelProgressionManager();

private:
    Ref<ProgressEligibilityConfig> _progressEligibilityConfig;
    bool latestDefaultProgressionOnly = true;

    Dictionary data;
};

}
