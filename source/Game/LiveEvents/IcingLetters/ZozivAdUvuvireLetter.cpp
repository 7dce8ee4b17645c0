/*
 * Shows one letter of the word, open or covered, and turns it over if the last win uncovered it.
 * Bind picks the text and the resting pose, and notes in revealLetter whether a turn is due;
 * OnShowComplete plays it. Setup has to pass the quest before Bind runs, or the letter is switched
 * off.
 */
#include "Game/LiveEvents/IcingLetters/ZozivAdUvuvireLetter.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

static TypedLogger &LetterLog() { return Services::GetLogger<ZozivAdUvuvireLetter>(); }

void ZozivAdUvuvireLetter::Bind() {
    if (!quest) {
        LetterLog().Error("Bind ZozivAdUvuvireSubQuestModel quest is null");
        return Host()->SetActive(false);
    }
    const std::u32string word = ToUtf32(quest->Word());
    // Compares signed numbers: index -1 counts as inside and gives an active object without text,
    // where an unsigned comparison would hide it. In a word of five letters, index 5 and above are
    // hidden.
    const bool isInWord = index < int32_t(word.size());
    Host()->SetActive(isInWord);
    if (!isInWord)
        return;
    SetText(index < 0 ? "" : ToUtf8(word.substr(size_t(index), 1)));
    revealLetter = quest->RevealCharacterIndex() == index;
    if (!animationComponent)
        return;
    // The newly uncovered letter already counts as visible, so it has to be covered here on
    // purpose for its turn to start from the closed side.
    if (revealLetter || !quest->IsCharacterVisible(index))
        return Cover();
    animationComponent->Play(openedClip);
    LetterLog().Debug("Play Open Clip Letter {0}", index);
}

void ZozivAdUvuvireLetter::SetText(const std::string &text) {
    for (const Ref<Label> &label : {letterTextUI, letterText}) {
        if (label)
            label->SetText(text);
    }
}

// Shows the beginning of the reveal, where the letter is still covered. The popup object is reused, and may have shown
// another word.
void ZozivAdUvuvireLetter::Cover() {
    animationComponent->Play(revealClip);
    animationComponent->Rewind(revealClip);
    animationComponent->Sample();
    animationComponent->Stop();
}

void ZozivAdUvuvireLetter::PlayRevealAnimation() {
    if (!animationComponent)
        return;
    animationComponent->Play(revealClip);
    LetterLog().Debug("Play Reveal Clip Letter {0}", index);
}

void ZozivAdUvuvireLetter::OnShowComplete() {
    // Clears the mark while reading it, so another showing without a new Bind doesn't turn the
    // letter again.
    if (std::exchange(revealLetter, false))
        PlayRevealAnimation();
}

void ZozivAdUvuvireLetter::Describe(TypeDescription<ZozivAdUvuvireLetter> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&ZozivAdUvuvireLetter::letterTextUI, &ZozivAdUvuvireLetter::letterText,
                &ZozivAdUvuvireLetter::animationComponent, &ZozivAdUvuvireLetter::revealClip,
                &ZozivAdUvuvireLetter::openedClip, &ZozivAdUvuvireLetter::index>();
}
void ZozivAdUvuvireLetterBoard::Describe(TypeDescription<ZozivAdUvuvireLetterBoard> type) {
    type.Base<AbstractBindableComponent>();
}
DESCRIBED_TYPE(ZozivAdUvuvireLetter, "Tarrowby.ZozivAdUvuvireLetter")
DESCRIBED_TYPE(ZozivAdUvuvireLetterBoard, "Tarrowby.ZozivAdUvuvireLetterBoard")

}
