#pragma once

#include "Game/UI/BasePopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The rules of the game, a picture and a sentence on each page.
class HowToPlayPopup final : public BasePopup<Norvex::GenericPopupConfig> {
public:
    // The next page; after the last one it closes.
    void UpdatePopupInfo();
    bool ReachedEndOfFlow() const { return pageNum >= maxPages; }
    void ResetPageNum() { pageNum = 1; }
    // Specials go off at a tap, which takes one more page.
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
    // Of the button that goes on.
    Ref<Label> nextCaption;
    // Without tapped specials, and with them.
    std::vector<Ref<SceneObject>> imageArray;
    std::vector<Ref<SceneObject>> nImageArray;

    // From 1.
    size_t pageNum = 1;
    size_t maxPages = 0;
};

}
