#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/UI/Screens/CanvasFactories.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"

#include <map>

namespace Tarrowby {

// The game's popup service. It has a stack of the open popups, a slot for the next one, and a pool that keeps a closed
// popup of each type for reuse. While a popup is open, the game behind it gets no input.
class PopupManager final : public Target, public Norvex::IPopupService {
public:
    using Config = std::shared_ptr<Norvex::PopupConfig>;
    using Definitions = std::vector<Ref<Norvex::PopupDefinition>>;
    struct Settings {
        // Popups that the first call of SetPopupOverrideGroupAndPreWarm makes in advance.
        Definitions preWarmPopups;
    };

    explicit PopupManager(const Settings *settings = nullptr);

    bool Showing() const override { return blockadeToken || !configsInProgress.empty(); }
    Norvex::AbstractPopup *CurrentPopup() const override;
    Config CurrentPopupConfig() const override { return currentPopupConfig; }

    // Returns false if the popup is null, open already, not valid, or of the same type as the current popup. But a
    // BASIC_MESSAGE may follow another BASIC_MESSAGE.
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

    // Whether the popup is being made. False once the popups have been cleared.
    bool IsInProgress(const Config &config) const;
    // Whether the popup is open, being made, or the next popup.
    bool IsUnderWay(const Config &config) const;
    void Skip(const Config &config);

    void ValidateAndShow(const Config &config);
    void OnConnectionTested(const Config &config, bool isConnected);
    void CreateAndShow(const Config &config);
    void OnCreated(const Config &config, const Ref<SceneObject> &object);
    void InitializeAndShow(const Config &config, Norvex::AbstractPopup &popup);
    // Shows the next popup or, if there is none, goes back to the one underneath.
    void Advance();
    void UpdateBlockade();
    bool IsToast(const Config &config) const;

    void OnPopupClosed(Norvex::PopupClosedEvent &event);
    void OnRootCanvasViewChanged();
    void PoolOrDestroy(Norvex::AbstractPopup &popup);

    // The popups whose templates change with the override group.
    Definitions AffectedBy(const Norvex::PopupOverrideGroup *group) const;
    void Discard(int32_t type);
    void PreWarmPopups(const Definitions &definitions);
    void PoolPreWarmed(int32_t type, SceneObject &object);

    // Oldest first.
    std::vector<Ref<Norvex::AbstractPopup>> popupStack;
    // The configurations of popups that are still being made.
    std::vector<Config> configsInProgress;
    Config nextPopup;
    // The configuration of the popup that was shown last or, after that has closed, of the topmost one.
    Config currentPopupConfig;
    std::map<int32_t, Ref<Norvex::AbstractPopup>> popupPool;
    // Open popups whose template has been replaced, so they won't be reused.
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
