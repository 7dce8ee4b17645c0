/*
 * Leads the player through numbered pages of instructions, each with a picture, a text and a page
 * count. Two sets of pictures exist, and the rules of the current level choose between them. Every
 * change of page ends in Refresh, which redraws all parts from pageNum.
 */
#include "Game/Cards/HowToPlayPopup.h"

#include "Game/Player/LevelUtil.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

bool HowToPlayPopup::EnableNewGameplay() { return LevelUtil::IsInLevelNewGameplay(); }

bool HowToPlayPopup::Setup() {
    // Set before Refresh, which prints it as the total, such as "1/6".
    maxPages = (EnableNewGameplay() ? nImageArray : imageArray).size();
    ResetPageNum();
    Refresh();
    return true;
}

void HowToPlayPopup::UpdatePopupInfo() {
    // On the last page the same button closes the popup.
    if (ReachedEndOfFlow())
        return Close();
    ++pageNum;
    Refresh();
}

void HowToPlayPopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    // Back to the start while hidden, so the next opening does not flash the old page.
    ResetPageNum();
    Refresh();
}

void HowToPlayPopup::Refresh() {
    SetPageNumber();
    UpdateImage();
    UpdateText();
}

void HowToPlayPopup::SetPageNumber() { pageNumber->SetText(Format("{0}/{1}", pageNum, maxPages)); }

// Hides the pictures of both lists first: the rules may have changed since the last opening. The lists may share
// pictures.
void HowToPlayPopup::UpdateImage() {
    for (const auto *images : {&imageArray, &nImageArray}) {
        for (const Ref<SceneObject> &image : *images)
            image->SetActive(false);
    }
    const auto &images = EnableNewGameplay() ? nImageArray : imageArray;
    // Pages count from 1 and the list from 0. A page beyond the list shows no picture.
    if (pageNum <= images.size())
        images[pageNum - 1]->SetActive(true);
}

// The page about tapped specials has the same text as the page before it.
void HowToPlayPopup::UpdateText() {
    // With the new rules, page 5 uses text 5, page 6 text 5 again and page 7 text 6. With the old
    // rules both numbers are equal.
    const size_t text = EnableNewGameplay() && pageNum > 5 ? pageNum - 1 : pageNum;
    pageInstructions->SetText(Norvex::Services::Translation()->Translate(Format("howtoplay_instruct_{0}", text)));
    LabelTextUtility::SetKey(nextCaption, ReachedEndOfFlow() ? "tutorial_next" : "next");
}

void HowToPlayPopup::Describe(TypeDescription<HowToPlayPopup> type) {
    type.Base<BasePopup>()
        .Fields<&HowToPlayPopup::pageNumber, &HowToPlayPopup::pageInstructions, &HowToPlayPopup::nextCaption,
                &HowToPlayPopup::imageArray, &HowToPlayPopup::nImageArray>()
        .Methods<&HowToPlayPopup::UpdatePopupInfo>();
}
DESCRIBED_TYPE(HowToPlayPopup, "Tarrowby.HowToPlayPopup")

}
