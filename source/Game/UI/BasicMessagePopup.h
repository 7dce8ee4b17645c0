#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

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
