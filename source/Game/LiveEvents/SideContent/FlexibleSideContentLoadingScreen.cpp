/*
 * Dresses the screen that covers the way into a side world in the look of one event. The plain
 * background is recorded at creation. Once the event model is known, it goes to the bound
 * components and the main icon, and then the theme is requested, whose answer either loads the
 * event's background or brings the recorded one back.
 */
#include "Game/Launch/LoadingScreens.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentThemeParts.h"

#include "Engine/UI/Binding/ComponentDrivers.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// Covers the way into a side world, with the background of its event.
class FlexibleSideContentLoadingScreen final : public StandardEventModelLoadingScreen<FlexibleSideContentGemModel> {
public:
    static void Describe(TypeDescription<FlexibleSideContentLoadingScreen> type) {
        type.Base<StandardEventModelLoadingScreen<>>()
            .Fields<&FlexibleSideContentLoadingScreen::backgroundImage, &FlexibleSideContentLoadingScreen::animator,
                    &FlexibleSideContentLoadingScreen::eventModelComponentDriver>();
    }

protected:
    // Has to come before any theme is applied, since Restore can only bring back the sprite
    // recorded here.
    void OnCreated() override { background.Remember(backgroundImage); }

    void OnEventModelResolved() override {
        if (eventModelComponentDriver) {
            eventModelComponentDriver->SetupComponents(EventModel());
            eventModelComponentDriver->Bind();
        }
        if (auto *icon = GetComponentInChildren<FlexibleSideContentMainIcon>(true))
            icon->BindModel(EventModel());
        EventModel()->LoadThemeData(Delegate(this, &FlexibleSideContentLoadingScreen::ApplyTheme));
    }

private:
    // Answers the request made in OnEventModelResolved. A theme that arrives when there is no
    // model any more changes nothing.
    void ApplyTheme(const FlexibleSideContentThemeData *theme) {
        if (!theme)
            background.Restore();
        else if (EventModel())
            background.Load(*EventModel(), theme->loadingBackground);
    }

    Ref<Image> backgroundImage;
    Ref<Animator> animator;
    Ref<Norvex::AbstractComponentDriver<Norvex::IEventModel *>> eventModelComponentDriver;
    SideContentImage background;
};
DESCRIBED_TYPE(FlexibleSideContentLoadingScreen, "Tarrowby.FlexibleSideContentLoadingScreen")

}
