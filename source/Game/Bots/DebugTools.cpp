#include "Game/Bots/BotProfileProvider.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// The name and the portrait of a bot.
CANVAS_TOOL(BotProfileDebug) {
    const auto bots = page.First<BotProfileProvider>();
    page.Title("Bot Profile");
    const auto load = bots.Row();
    const DebugRow id = load.Number("Number", 0, {.name = "picture_id"});
    const DebugRow name = page.Text("", {.name = "_name"});
    const DebugRow image = page.Picture({.name = "image", .height = 96});
    load.Button("Load", [=, root = page.Root()](BotProfileProvider &provider) {
        const int32_t number = id.Number();
        provider.GetPicture(number,
                            {root,
                             [=, &provider](Sprite *picture) {
                                 name.Show(provider.GetName(number));
                                 image.Show(Ref<Sprite>(picture));
                             }},
                            {root, [=](const std::string &) {
                                 name.Show("Error");
                                 image.Show(DebugPicture());
                             }});
    });
}

}
