#pragma once

#include "Game/UI/AutoRotatingPopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

// Popups whose texts their configurations name. A key that is empty leaves the text of the template.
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

// Asks a question. The answer no runs the close actions.
class BasicYesNoPopup final : public BasicGenericPopup {
public:
    // None where it is opened with another kind, which it refuses.
    const BasicYesNoPopupConfig *YesNoConfig() const;
    void Negative() { Close(); }

    static void Describe(TypeDescription<BasicYesNoPopup> type);

protected:
    bool Setup() override;

private:
    Ref<SceneObject> titleBannerObject;
    Ref<Label> negativeText;
};

// With the same texts in both layouts.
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

// Two layouts whose template does everything.
class BasicAutoRotatingPopup final : public AutoRotatingPopup<> {
public:
    static void Describe(TypeDescription<BasicAutoRotatingPopup> type);
};

}
