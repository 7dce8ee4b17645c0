#pragma once

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Norvex {

// A tutorial's speech bubble. Templates may leave out any of its parts.
class TutorialPopup : public Component {
public:
    // The point of the popup that is placed on its target.
    RectTransform *AnchorOffset() const { return anchorOffset.Get(); }

    virtual void OnNextButton();
    // Called once the popup has its content.
    virtual void Setup() { onDisplay.Invoke(); }
    // Takes a translated text. An empty one changes nothing.
    virtual void SetText(std::string_view newText);
    // An id without an icon changes nothing.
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
