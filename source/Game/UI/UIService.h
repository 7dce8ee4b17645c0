#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/UI/Screens/UIManager.h"

#include <map>

namespace Tarrowby {

// Loads the game's screens.
class IUIService {
public:
    virtual ~IUIService() = default;
    // Loads the root canvas view of this type, but only once for all callers. The callback gets the view, or null if
    // that fails. If the view is already loaded, it is called at once.
    virtual void LoadRootCanvasViewIfNeeded(int32_t canvasViewType,
                                            Norvex::IUserInterfaceService::ViewAction onComplete = {}) = 0;
};

class UIService final : public Norvex::UIManager, public IUIService {
public:
    void LoadRootCanvasViewIfNeeded(int32_t canvasViewType, ViewAction onComplete = {}) override;

    static void Describe(TypeDescription<UIService> type);

private:
    // The callbacks that wait for a view that is being loaded.
    std::map<int32_t, std::vector<ViewAction>> loadingRootCanvases;
};

class UIServiceInstaller final : public Norvex::AbstractServiceInstaller<IUIService, UIService> {
public:
    static void Describe(TypeDescription<UIServiceInstaller> type);

protected:
    void BindService() override;
};

}
