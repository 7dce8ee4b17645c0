#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/UI/Screens/CanvasFactories.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"

#include <map>

namespace Tarrowby {

// The game's popup service. It keeps the popups that are open on a stack, one that is to follow in a slot, and a closed
// popup of each type for the next time. While one is open, the world behind gets no input.
class PopupManager final : public Target, public Norvex::IPopupService {
public:
    using Config = std::shared_ptr<Norvex::PopupConfig>;
    using Definitions = std::vector<Ref<Norvex::PopupDefinition>>;
    struct Settings {
        // Made ahead of their use when the first override group is set.
        Definitions preWarmPopups;
    };

    explicit PopupManager(const Settings *settings = nullptr);

    bool Showing() const override { return blockadeToken || !configsInProgress.empty(); }
    Norvex::AbstractPopup *CurrentPopup() const override;
    Config CurrentPopupConfig() const override { return currentPopupConfig; }

    // Refused are: none, one that is open already, one of the same type as the current one unless that is a plain
    // message, and one that says itself that it is not valid.
    bool DisplayImmediate(const Config &config) override;
    void SetNextPopup(const Config &config) override;
    Config NextPopup() const override { return nextPopup; }
    void ClearNextPopup() override;

    bool HasPopupConfigTypeOnStack(int32_t type) const override { return GetPopupOfType(type) != nullptr; }
    Norvex::AbstractPopup *GetPopupOfType(int32_t type) const override;
    void ClearPopups(Action whenClosed = {}) override;
    void SetPopupOverrideGroupAndPreWarm(Norvex::PopupOverrideGroup *group) override;

    static void Describe(TypeDescription<PopupManager> type);

private:
    bool IsValidAndUnique(const Config &config) const;
    std::string StackText() const;

    // Being made. It isn't any more once the popups have been cleared.
    bool IsInProgress(const Config &config) const;
    // Open, being made, or in the slot.
    bool IsUnderWay(const Config &config) const;
    void Skip(const Config &config);

    void ValidateAndShow(const Config &config);
    void OnConnectionTested(const Config &config, bool isConnected);
    void CreateAndShow(const Config &config);
    void OnCreated(const Config &config, const Ref<SceneObject> &object);
    void InitializeAndShow(const Config &config, Norvex::AbstractPopup &popup);
    // Goes on to the next popup, or back to the one underneath.
    void Advance();
    void UpdateBlockade();
    bool IsToast(const Config &config) const;

    void OnPopupClosed(Norvex::PopupClosedEvent &event);
    void OnRootCanvasViewChanged();
    void PoolOrDestroy(Norvex::AbstractPopup &popup);

    // Of the popups whose templates change with the group.
    Definitions AffectedBy(const Norvex::PopupOverrideGroup *group) const;
    void Discard(int32_t type);
    void PreWarmPopups(const Definitions &definitions);
    void PoolPreWarmed(int32_t type, SceneObject &object);

    // Oldest first.
    std::vector<Ref<Norvex::AbstractPopup>> popupStack;
    // Of popups that are still being made.
    std::vector<Config> configsInProgress;
    Config nextPopup;
    // Of the popup that was shown last, or of the top one after another has closed.
    Config currentPopupConfig;
    std::map<int32_t, Ref<Norvex::AbstractPopup>> popupPool;
    // Open ones of a template that no longer holds.
    std::vector<Ref<Norvex::AbstractPopup>> outdatedPopups;
    Definitions preWarmPopups;
    bool preWarmComplete = false;
    std::unique_ptr<Norvex::BlockadeToken> blockadeToken;

    Norvex::ServiceRef<Norvex::PopupFactory> factory;
    Norvex::ServiceRef<Norvex::IUserInterfaceService> uiService;
};

class PopupManagerInstaller final : public Norvex::AbstractServiceInstaller<Norvex::IPopupService, PopupManager> {
public:
    static void Describe(TypeDescription<PopupManagerInstaller> type);

protected:
    void BindDependencies() override;
    void SetConfigurationObject() override;

private:
    Ref<Norvex::PopupFactory> factory;
    PopupManager::Definitions preWarmPopupsDefinitions;
};

}
