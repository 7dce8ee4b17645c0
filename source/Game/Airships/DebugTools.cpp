/*
 * Adds a debug page that changes and lists the airships a player owns. Its buttons work directly
 * on the airship service, for all airships or for one key typed into a field.
 */
#include "Game/Airships/IAirshipService.h"
#include "Game/Player/Records/Collections.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Hostside/Frames/Console.h"

namespace Tarrowby {

CANVAS_TOOL(AirshipDebugWidget) {
    using Airships = IAirshipService;
    page.Title("Airships");
    const auto airships = page.First<Airships>();
    airships.Button("Unlock all", [](Airships &service) {
        // Adds only what is missing, so owned airships aren't added twice.
        for (const std::string &key : service.AllAirshipKeys())
            if (!service.DoesUserOwnAirship(key))
                service.AddAirshipToUser(key);
    });
    airships.Button("Remove all but the first", [](Airships &service) {
        // The default airship is spared, so the player keeps it if he had it.
        for (const std::string &key : service.AllAirshipKeys())
            if (key != UnlockedAirships::DEFAULT_AIRSHIP && service.DoesUserOwnAirship(key))
                service.RemoveAirshipFromUser(key);
    });
    const DebugRow key = airships.Field("Key", {.name = "airshipKey"});
    const auto single = airships.Row();
    // The field is read at each click. Unlike the buttons above, these two don't check ownership
    // first.
    single.Button("Add", [key](Airships &service) { service.AddAirshipToUser(key.Text()); });
    single.Button("Remove", [key](Airships &service) { service.RemoveAirshipFromUser(key.Text()); });
    airships.Button("Write all to the log", [](const Airships &service) {
        Console::Log("<b>All Available Airships (user-unlocked are preceded by -----):</b>");
        // An owned airship with the key "x" is written as "----- x", and one not owned as "x".
        for (const std::string &each : service.AllAirshipKeys())
            Console::Log((service.DoesUserOwnAirship(each) ? "----- " : "") + each);
    });
}

}
