#pragma once

#include "Game/EventKit/Popups/QuestPopupParts.h"
#include "Game/LiveEvents/BakingClass/PastryClassPopup.h"
#include "Game/UI/Text/LabelTranslators.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// A part of the baking class's popup. Does nothing unless it is set up with a PastryClassRecipeQuestModel.
class PastryClassPanel : public QuestBindableComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override {}
    void Unbind() override {}

protected:
    Ref<PastryClassEventQuestModel> questModel;
};

// Explains the class, with or without its prize draw.
class PastryClassInfoPopup final : public PastryClassPanel {
public:
    void Bind() override;

    static void Describe(TypeDescription<PastryClassInfoPopup> type);

private:
    struct TextKeyData {
        Ref<Label> label;
        std::string sweepActiveKey;
        std::string sweepInactiveKey;

        static void Describe(TypeDescription<TextKeyData> type);
    };

    std::vector<TextKeyData> textDataList;
};

// Shows a reward, and after the last one the end of the class.
class PastryRewardEntryPanel final : public PastryClassPanel {
public:
    void OnContinueClicked();

    static void Describe(TypeDescription<PastryRewardEntryPanel> type);

private:
    Ref<Animator> animator;
};

// Tells at the end of the class what the tickets are for: a prize draw, or a bundle.
class PastryClassInfoEndText final : public PastryClassPanel {
public:
    void Bind() override;
    void SetupText();

    static void Describe(TypeDescription<PastryClassInfoEndText> type);

protected:
    void OnCreated() override;

private:
    TranslationPair sweepsText;
    TranslationPair bundleText;
    Ref<SceneObject> sweepsObj;
    Ref<SceneObject> bundleObj;
    Ref<PastryClassPopup> mainPopup;
};

}
