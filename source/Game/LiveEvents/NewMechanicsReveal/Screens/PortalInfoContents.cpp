#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalInfoContents.h"

#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using ContentBase = AbstractNewMechanicsRevealInfoPopupContainer;

void ContentBase::Display() {
    if (!animator)
        return;
    animator->Rebind();
    animator->SetTrigger("Show");
    animator->Advance(0.001f);
}
void ContentBase::Hide() {
    if (animator)
        animator->SetTrigger("Hide");
}
void ContentBase::Show(const Ref<Label> &label, const std::string &text) {
    if (label)
        label->SetText(text);
}

void PortalInfoHolder::Setup(NewMechanicsRevealQuestModel &portal, const Ref<SceneObject> &contentTemplate) {
    infoPopupContainer = nullptr;
    if (!contentTemplate)
        return Norvex::Services::GetLogger<ContentBase>().Error("The portal {0} has no template for its info popup",
                                                                portal.Id());
    infoPopupContainer = dynamicTemplate.GetInstanceOrInstantiate(portal.Id(), *contentTemplate, *infoSubTemplateParent)
                             .GetComponent<ContentBase>();
    if (infoPopupContainer)
        infoPopupContainer->Setup(portal);
}

// --- Kinds of contents ---

namespace {

template <typename... Arguments>
std::string Text(std::string_view key, const Arguments &...arguments) {
    return Norvex::Services::Translation()->Translate(key, arguments...);
}

class PortalInfoContent : public ContentBase {
protected:
    void ShowTitle() const {
        Show(titleText, Text(eventModel->Localization()->eventTitleKey));
        Show(ctaText, Text("mmb_TapContinue"));
    }
    void ShowSubTitle() const {
        const std::string &key = eventModel->Localization()->eventSubTitleKey;
        Show(subTitleText, key.empty() ? "" : Text(key));
    }

    Ref<Label> titleText, subTitleText, ctaText;
};

// Explains in four steps how the portal is opened.
class ClosedPortalInfoContent : public PortalInfoContent {
protected:
    void ShowSteps(const std::array<std::string, 4> &texts) const {
        const Ref<Label> *const labels[]{&instruction1Text, &instruction2Text, &instruction3Text, &instruction4Text};
        for (size_t i = 0; i < texts.size(); ++i)
            Show(*labels[i], texts[i]);
    }

    Ref<Label> instruction1Text, instruction2Text, instruction3Text, instruction4Text;
};

}

class DoubleRainbowCakeOpenPortalInfoPopupContainer final : public PortalInfoContent {
public:
    static constexpr std::string_view TOP_INSTRUCTION_UNLIMITED = "src_unlock_top";
    static constexpr std::string_view TOP_INSTRUCTION_TIMED = "src_unlock_top_timed";
    static constexpr std::string_view BOTTOM_INSTRUCTION_FREE_SRC_ENABLED = "src_unlock_bottom_2";

    void Setup(NewMechanicsRevealQuestModel &portal) override {
        ContentBase::Setup(portal);
        ShowTitle();
        ShowSubTitle();
        Show(topInstructionText, Text(portal.IsEvergreen() ? TOP_INSTRUCTION_UNLIMITED : TOP_INSTRUCTION_TIMED));
        if (!bottomInstructionText)
            return;
        bottomInstructionText->Host()->SetActive(portal.FreeSuperRainbowCakeEnabled());
        if (portal.FreeSuperRainbowCakeEnabled())
            bottomInstructionText->SetText(Text(BOTTOM_INSTRUCTION_FREE_SRC_ENABLED));
    }

    static void Describe(TypeDescription<DoubleRainbowCakeOpenPortalInfoPopupContainer> type) {
        using Self = DoubleRainbowCakeOpenPortalInfoPopupContainer;
        type.Base<ContentBase>()
            .Fields<&Self::titleText, &Self::subTitleText, &Self::topInstructionText, &Self::bottomInstructionText,
                    &Self::ctaText>();
    }

private:
    Ref<Label> topInstructionText, bottomInstructionText;
};
DESCRIBED_TYPE(DoubleRainbowCakeOpenPortalInfoPopupContainer, "Tarrowby.DoubleRainbowCakeOpenPortalInfoPopupContainer")

class NewPiecesOpenPortalInfoPopupContainer final : public PortalInfoContent {
public:
    void Setup(NewMechanicsRevealQuestModel &portal) override {
        ContentBase::Setup(portal);
        ShowTitle();
        Show(instructionText, Text("mmb_Info2Body2", "FF66EE"));
    }

    static void Describe(TypeDescription<NewPiecesOpenPortalInfoPopupContainer> type) {
        using Self = NewPiecesOpenPortalInfoPopupContainer;
        type.Base<ContentBase>().Fields<&Self::titleText, &Self::instructionText, &Self::ctaText>();
    }

private:
    Ref<Label> instructionText;
};
DESCRIBED_TYPE(NewPiecesOpenPortalInfoPopupContainer, "Tarrowby.NewPiecesOpenPortalInfoPopupContainer")

class DoubleRainbowCakeClosedPortalInfoContainer final : public ClosedPortalInfoContent {
public:
    static constexpr std::string_view TIMED_KEY = "src_info_screen_bottom";

    void Setup(NewMechanicsRevealQuestModel &portal) override {
        ContentBase::Setup(portal);
        ShowTitle();
        ShowSubTitle();
        const int32_t wins = portal.WinRequireLevels();
        ShowSteps({Text(wins == 1 ? "src_InfoStep1b_singular" : "src_InfoStep1", ToText(wins)), Text("src_InfoStep2"),
                   Text("src_InfoStep3"), Text(portal.IsEvergreen() ? "src_InfoStep4" : TIMED_KEY)});
        if (freeSuperRainbowCakeTooltip)
            freeSuperRainbowCakeTooltip->SetActive(portal.FreeSuperRainbowCakeEnabled());
    }

    static void Describe(TypeDescription<DoubleRainbowCakeClosedPortalInfoContainer> type) {
        using Self = DoubleRainbowCakeClosedPortalInfoContainer;
        type.Base<ContentBase>()
            .Fields<&Self::titleText, &Self::subTitleText, &Self::instruction1Text, &Self::instruction2Text,
                    &Self::instruction3Text, &Self::instruction4Text, &Self::ctaText,
                    &Self::freeSuperRainbowCakeTooltip>();
    }

private:
    Ref<SceneObject> freeSuperRainbowCakeTooltip;
};
DESCRIBED_TYPE(DoubleRainbowCakeClosedPortalInfoContainer, "Tarrowby.DoubleRainbowCakeClosedPortalInfoContainer")

class NewPiecesClosedPortalInfoPopupContainer final : public ClosedPortalInfoContent {
public:
    void Setup(NewMechanicsRevealQuestModel &portal) override {
        ContentBase::Setup(portal);
        ShowTitle();
        ShowSteps(
            {Text("mmb_P1InfoStep1"), Text("mmb_P1InfoStep2"), Text("mmb_P1InfoStep3b"), Text("mmb_P1InfoStep4b")});
    }

    static void Describe(TypeDescription<NewPiecesClosedPortalInfoPopupContainer> type) {
        using Self = NewPiecesClosedPortalInfoPopupContainer;
        type.Base<ContentBase>()
            .Fields<&Self::titleText, &Self::instruction1Text, &Self::instruction2Text, &Self::instruction3Text,
                    &Self::instruction4Text, &Self::ctaText>();
    }
};
DESCRIBED_TYPE(NewPiecesClosedPortalInfoPopupContainer, "Tarrowby.NewPiecesClosedPortalInfoPopupContainer")

void ContentBase::Describe(TypeDescription<ContentBase> type) {
    type.Base<Component>().Fields<&ContentBase::animator>();
}
DESCRIBED_TYPE(AbstractNewMechanicsRevealInfoPopupContainer, "Tarrowby.AbstractNewMechanicsRevealInfoPopupContainer")

void PortalInfoHolder::Describe(TypeDescription<PortalInfoHolder> type) {
    type.Fields<&PortalInfoHolder::infoSubTemplateParent>();
}

}
