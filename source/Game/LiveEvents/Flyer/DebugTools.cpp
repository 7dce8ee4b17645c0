/*
 * Builds a debug page with an info text and two editable numbers for each active
 * ModularFlyerGemModel. The fields reach their flyer through its form at each read and write, so
 * they can outlast the event.
 */
#include "Game/LiveEvents/Flyer/ModularFlyerGemModel.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

using Flyer = ModularFlyerGemModel;
using FlyerForm = DebugFormOf<Flyer>;

static std::string GetInfoLabelText(const Flyer &flyer) {
    return Format("Model: {0} Type: {1}\nState: {2}\nMaxAutoPopup {3}", flyer.GemUserEvent()->Id,
                  Type::OfObject(flyer).Name(), NameOf(flyer.GemUserEvent()->State), flyer.MaxAutoPopup());
}

// Adds a field for a number. If the flyer has ended meanwhile, the field shows the lowest value.
static void AddCounter(const DebugForm &page, const FlyerForm &form, std::string_view caption, std::string name,
                       int32_t lowest, int32_t (Flyer::*read)() const, void (Flyer::*write)(int32_t)) {
    // Holds a copy of the form and gives null once the flyer is gone or inactive. Reading and
    // writing both go through it.
    const auto running = [form]() -> Flyer * { return form.Get() && form.Get()->IsActive() ? form.Get() : nullptr; };
    page.Number(
        caption, [=] { return running() ? (running()->*read)() : lowest; },
        [=](int32_t value) {
            // A value below the lowest is dropped, not raised to it: with a lowest of 0, entering
            // -1 leaves the count as it was.
            if (Flyer *const flyer = running(); flyer && value >= lowest)
                (flyer->*write)(value);
        },
        {.name = name, .refreshes = {name}});
}

// Lets testers see and change how often each flyer's popup has opened by itself, and when.
MENU_TOOL(ModularFlyerWidget, "Gem/ModularFlyer") {
    const std::vector<FlyerForm> flyers = page.All<Flyer>();
    // Without flyers the page stays empty, even of the session count.
    if (flyers.empty())
        return;
    if (FindFeature<Sessions>())
        page.First<Sessions>().Text("CurrentSession {0}", &Sessions::SessionCount);
    for (const FlyerForm &flyer : flyers) {
        if (!flyer.Get()->IsActive())
            continue;
        flyer.Text(&GetInfoLabelText);
        AddCounter(page, flyer, "Auto Popup Shown", "numAutoPopupTF", 0, &Flyer::NumAutoPopup, &Flyer::SetNumAutoPopup);
        // Here -1 can be entered too, unlike in the counter above, which stops at 0.
        AddCounter(page, flyer, "Previous Auto Popup Session", "previousAutoPopupSessionTF", -1,
                   &Flyer::PreviousAutoPopupSession, &Flyer::SetPreviousAutoPopupSession);
    }
}

}
