#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The texts of all of these are keys of the translation.
struct GenericPopupConfig : Norvex::PopupConfig {
    std::string title;
    std::string mainText;
    std::string affirmativeText;
};

struct BasicMessagePopupConfig : GenericPopupConfig {
    BasicMessagePopupConfig() { type = CanvasViewType::BASIC_MESSAGE; }

    bool hasCloseButton = false;
};

// Tells the player something. Without a text for it, a part is left out.
class BasicMessagePopup : public BasePopup<BasicMessagePopupConfig> {
public:
    static void Describe(TypeDescription<BasicMessagePopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> title;
    Ref<Label> mainText;
    Ref<Label> affirmativeText;
    Ref<SceneObject> affirmativeButton;
    Ref<SceneObject> closeButton;
};

}
