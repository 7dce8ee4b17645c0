#pragma once

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Norvex {

// A speech bubble of a tutorial. A template may leave out any of its parts.
class TutorialPopup : public Component {
public:
    // The point of it that is put on its target.
    RectTransform *AnchorOffset() const { return anchorOffset.Get(); }

    virtual void OnNextButton();
    // It has been filled.
    virtual void Setup() { onDisplay.Invoke(); }
    // In the player's language. An empty one changes nothing.
    virtual void SetText(std::string_view newText);
    // One that has no icon changes nothing.
    void SetBadgeId(int32_t badgeId);
    void EnableNextButton(bool enabled);
    virtual void UpdateFontAndMaterial(Label &label) {}

    static void Describe(TypeDescription<TutorialPopup> type);

protected:
    void OnCreated() override;

private:
    EventList onDisplay;
    Ref<RectTransform> anchorOffset;
    Ref<Image> badge;
    std::vector<Ref<Sprite>> badgeIcons;
    Ref<Button> nextButton;
    Ref<Label> text;
};

}
