/*
 * Puts three unrelated tools on the debug canvas: one gives and takes airships, one shows the
 * configuration as text to copy, and one writes an error to the log. Each body only lays out its
 * page; the work is done in callbacks, which get their service from the row or group they belong
 * to. The configuration text passes through a filter that drops secret entries before it is shown
 * or copied.
 */
#include "Game/Airships/IAirshipService.h"
#include "Game/Player/Records/Collections.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/SecretRootAttribute.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/NativeUtils.h"
#include "Foundation/Json.h"
#include "Hostside/Frames/Console.h"

// Small tools of the canvas for one thing each.
namespace Tarrowby {

using Norvex::Services;

CANVAS_TOOL(AirshipDebugWidget) {
    using Airships = IAirshipService;
    page.Title("Airships");
    const auto airships = page.First<Airships>();
    airships.Button("Unlock all", [](Airships &service) {
        for (const std::string &key : service.AllAirshipKeys())
            if (!service.DoesUserOwnAirship(key))
                service.AddAirshipToUser(key);
    });
    // The first airship is told by its key, DEFAULT_AIRSHIP, so the order of AllAirshipKeys
    // doesn't matter.
    airships.Button("Remove all but the first", [](Airships &service) {
        for (const std::string &key : service.AllAirshipKeys())
            if (key != UnlockedAirships::DEFAULT_AIRSHIP && service.DoesUserOwnAirship(key))
                service.RemoveAirshipFromUser(key);
    });
    const DebugRow key = airships.Field("Key", {.name = "airshipKey"});
    const auto single = airships.Row();
    // The text is read when the button is pressed, not when the page is built.
    single.Button("Add", [key](Airships &service) { service.AddAirshipToUser(key.Text()); });
    single.Button("Remove", [key](Airships &service) { service.RemoveAirshipFromUser(key.Text()); });
    airships.Button("Write all to the log", [](const Airships &service) {
        Console::Log("<b>All Available Airships (user-unlocked are preceded by -----):</b>");
        for (const std::string &each : service.AllAirshipKeys())
            Console::Log((service.DoesUserOwnAirship(each) ? "----- " : "") + each);
    });
}

// All that the game is set to, except for the keys of outside services.
static std::string ShownConfig(const Norvex::ConfigService &config) {
    // The entries are copied into a new dictionary, so that the Remove calls below act on it and
    // not on the configuration of the service.
    const Dictionary shown;
    if (const Dictionary &all = config.CurrentConfig())
        for (const auto &[key, value] : all)
            shown.Set(key, value);
    // The mark on a root type decides what is dropped. A new root with keys of an outside service
    // needs SecretRootAttribute to stay out of the text.
    for (const Type *root : Type::AllDerivedFrom(Type::Of<Norvex::AbstractConfigRoot>()))
        if (root->FindMark<Norvex::SecretRootAttribute>())
            shown.Remove(Norvex::AbstractConfigRoot::GetDefaultKey(*root).value_or(""));
    return Json::Stringify(shown, true);
}

CANVAS_TOOL(GSConfigDebugWidget) {
    const auto config = page.First<Norvex::ConfigService>();
    const DebugRow shown = config.Field("", &ShownConfig, {.name = "configText", .height = 320});
    page.Button("Copy", [shown] { Norvex::NativeUtils::CopyToClipboard(shown.Text()); });
}

CANVAS_TOOL(ThrowExceptionDebugWidget) {
    page.Button("Write an error to the log",
                [] { Services::GetLogger<ThrowExceptionDebugWidget>().Error("ThrowException"); });
}

}
