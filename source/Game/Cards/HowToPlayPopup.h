#pragma once

#include "Game/UI/BasePopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The rules of the game, a picture and a sentence on each page.
class HowToPlayPopup final : public BasePopup<Norvex::GenericPopupConfig> {
public:
    // Shows the next page, and closes the popup after the last one.
    void UpdatePopupInfo();
    bool ReachedEndOfFlow() const { return pageNum >= maxPages; }
    void ResetPageNum() { pageNum = 1; }
    // Whether a tap sets off specials. The rules then have one more page.
    static bool EnableNewGameplay();

    void OnHideComplete() override;

    static void Describe(TypeDescription<HowToPlayPopup> type);

protected:
    bool Setup() override;

private:
    void Refresh();
    void SetPageNumber();
    void UpdateImage();
    void UpdateText();

    Ref<Label> pageNumber;
    Ref<Label> pageInstructions;
    // The caption of the button that leads to the next page.
    Ref<Label> nextCaption;
    // The picture of each page. nImageArray is used if breakers can be tapped.
    std::vector<Ref<SceneObject>> imageArray;
    std::vector<Ref<SceneObject>> nImageArray;

    // From 1.
    size_t pageNum = 1;
    size_t maxPages = 0;
};

}
