#pragma once

#include "Game/LiveEvents/IcingLetters/IZozivAdUvuvireModels.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
class Label;
}

namespace Tarrowby {

// One letter of the puzzle's word. A letter that the last win has uncovered turns over once the popup has opened.
class ZozivAdUvuvireLetter final : public Norvex::BindableModelComponent<IZozivAdUvuvireSubQuestModel *>,
                                   public Norvex::IBindableCanvasComponent {
public:
    void Setup(IZozivAdUvuvireSubQuestModel *const &data) override { quest = data; }
    void Bind() override;
    void Unbind() override {}

    void SetText(const std::string &text);
    void PlayRevealAnimation();
    void OnShowComplete() override;
    void OnHideComplete() override {}

    static void Describe(TypeDescription<ZozivAdUvuvireLetter> type);

private:
    void Cover();

    Ref<IZozivAdUvuvireSubQuestModel> quest;
    // Either label may be null.
    Ref<Label> letterTextUI;
    Ref<Label> letterText;
    Ref<ClipPlayer> animationComponent;
    std::string revealClip;
    std::string openedClip;
    // The index in the word.
    int32_t index = -1;
    bool revealLetter = false;
};

// Holds the letters of the word.
class ZozivAdUvuvireLetterBoard final : public Norvex::BindableModelComponent<IZozivAdUvuvireSubQuestModel *> {
public:
    void Setup(IZozivAdUvuvireSubQuestModel *const &data) override { quest = data; }
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<ZozivAdUvuvireLetterBoard> type);

private:
    Ref<IZozivAdUvuvireSubQuestModel> quest;
};

}
