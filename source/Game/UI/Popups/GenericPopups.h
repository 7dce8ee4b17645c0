#pragma once

#include "Game/UI/AutoRotatingPopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

// Popups whose texts are named in their configurations. An empty text key keeps the text of the template.
namespace Tarrowby {

class BasicGenericPopup : public BasePopup<Norvex::GenericPopupConfig> {
public:
    static void Describe(TypeDescription<BasicGenericPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> bannerText;
    Ref<Label> mainText;
    Ref<Label> affirmativeText;
};

// Asks a yes-or-no question. The answer "no" closes the popup, which runs its close actions.
class BasicYesNoPopup final : public BasicGenericPopup {
public:
    // The popup's configuration. Null if it has another type; the popup then refuses to open.
    const BasicYesNoPopupConfig *YesNoConfig() const;
    void Negative() { Close(); }

    static void Describe(TypeDescription<BasicYesNoPopup> type);

protected:
    bool Setup() override;

private:
    Ref<SceneObject> titleBannerObject;
    Ref<Label> negativeText;
};

// A popup with a portrait and a landscape layout, which show the same texts.
class GenericAutoRotatingPopup final : public AutoRotatingPopup<Norvex::GenericPopupConfig> {
public:
    static void Describe(TypeDescription<GenericAutoRotatingPopup> type);

protected:
    bool Setup() override;

private:
    struct GenericTextComponentSet {
        Ref<Label> titleTextComponent;
        Ref<Label> mainTextComponent;
        Ref<Label> affirmativeTextComponent;

        static void Describe(TypeDescription<GenericTextComponentSet> type);
    };

    GenericTextComponentSet portraitTextComponents;
    GenericTextComponentSet landscapeTextComponents;
};

// A popup with a portrait and a landscape layout that needs no code of its own.
class BasicAutoRotatingPopup final : public AutoRotatingPopup<> {
public:
    static void Describe(TypeDescription<BasicAutoRotatingPopup> type);
};

}
