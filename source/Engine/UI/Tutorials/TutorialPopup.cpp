/*
 * Fills a speech bubble with its text, badge and button, and turns a press of the button into a
 * NextTutorialStep event. Each setter checks that its part exists, since a template may lack it.
 */
#include "Engine/UI/Tutorials/TutorialPopup.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

void TutorialPopup::OnCreated() {
    if (nextButton)
        nextButton->Clicked.Add(Delegate(this, &TutorialPopup::OnNextButton));
}

void TutorialPopup::OnNextButton() { Services::Event()->Dispatch<NextTutorialStep>(); }

void TutorialPopup::SetText(std::string_view newText) {
    if (!text || newText.empty())
        return;
    // Runs before the text is set, so that a derived class can prepare the label for it.
    UpdateFontAndMaterial(*text);
    text->SetText(newText);
}

// The cast turns a negative id into a huge number, so one comparison rejects both ends: with three
// icons, -1 and 3 fail, and 0 to 2 pass.
void TutorialPopup::SetBadgeId(int32_t badgeId) {
    if (!badge || size_t(badgeId) >= badgeIcons.size() || !badgeIcons[size_t(badgeId)])
        return;
    badge->SetSprite(badgeIcons[size_t(badgeId)].Get());
    badge->Host()->SetActive(true);
}

void TutorialPopup::EnableNextButton(bool enabled) {
    if (nextButton)
        nextButton->Host()->SetActive(enabled);
}

void TutorialPopup::Describe(TypeDescription<TutorialPopup> type) {
    type.Base<Component>()
        .Fields<&TutorialPopup::onDisplay, &TutorialPopup::anchorOffset, &TutorialPopup::badge,
                &TutorialPopup::badgeIcons, &TutorialPopup::nextButton, &TutorialPopup::text>();
}
DESCRIBED_TYPE(TutorialPopup, "Norvex.TutorialPopup")

}
