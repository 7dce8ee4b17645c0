#pragma once

#include "Engine/UI/Screens/Popup.h"

namespace Tarrowby {

// The base of the game's popups, by the class of the configuration that they are opened with:
//
//     bool WinLevelPopup::Setup() {
//         score->SetText(Format("{0:N0}", Config().score));
//         return true;
//     }
template <std::derived_from<Norvex::PopupConfig> TConfig = Norvex::PopupConfig>
class BasePopup : public Norvex::AbstractPopup {
public:
    static void Describe(TypeDescription<BasePopup> type) { type.template Base<AbstractPopup>(); }

protected:
    // Another class throws.
    TConfig &Config() const { return dynamic_cast<TConfig &>(*AbstractPopup::Config()); }
};

// Closes the popup beside it when the player presses the key for going back, once the popup has come and as long as no
// other lies over it.
class PopupBackKey final : public Component {
public:
    static void Describe(TypeDescription<PopupBackKey> type);

private:
    void OnUpdate() override;
};

}
