#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/Analytics/IPopUpStoreData.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/BlockadeToken.h"

namespace Tarrowby {

class WelcomeCanvasView;

struct WelcomeScreenPopupConfig final : Norvex::PopupConfig {
    WelcomeScreenPopupConfig() { type = CanvasViewType::WELCOME_SCREEN; }
    static void Describe(TypeDescription<WelcomeScreenPopupConfig> type);
};

// The frame around the welcome screen, which is a view of its own and follows it.
class WelcomeScreenPopup final : public BasePopup<WelcomeScreenPopupConfig>,
                                 public IPopUpDataSource,
                                 public IPopUpStoreData {
public:
    // A tile is opening something: the others wait until that is done, or the screen has gone. Without such a popup
    // neither does anything.
    static void BlockInput();
    static void FreeInput();

    void BindComponents() override;
    void UnbindComponents() override;
    void ShowView() override;
    void HideView() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    std::string GetPopupCd(std::string_view key) const override { return std::string(key); }
    std::string GetStoreType() const override { return "events_store"; }

    static void Describe(TypeDescription<WelcomeScreenPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;

private:
    Ref<WelcomeCanvasView> welcomeCanvasView;
    std::shared_ptr<Norvex::BlockadeToken> ownToken;
    // That of the popup that was made last.
    static inline std::weak_ptr<Norvex::BlockadeToken> BlockadeToken;
};

}
