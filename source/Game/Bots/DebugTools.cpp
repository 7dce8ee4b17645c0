/*
 * Two debug tools for looking at bots: one loads a portrait by a typed number from
 * BotProfileProvider, the other browses the list of LowQualityBotProfileProvider with a slider.
 * Both fill their rows from callbacks, because the answers may come later than the request. The
 * slider is built only when the number of bots is known.
 */
#include "Game/Bots/BotProfileProvider.h"
#include "Game/Bots/LowQualityBotProfileProvider.h"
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
        // The name is shown together with the picture, not before it, so the rows keep their
        // earlier content while the request runs.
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

MENU_TOOL(BotProfileProviderWidget, "Bots") {
    const DebugForm choice = page.Row();
    const DebugRow name = page.Text("Name: ", {.name = "botName"});
    const DebugRow picture = page.Picture({.name = "botImage"});
    // Looks the provider up again at each call instead of keeping the pointer from the time when
    // the menu was built.
    const auto show = [=](int32_t id) {
        auto *const bots = FindFeature<LowQualityBotProfileProvider>();
        if (!bots)
            return;
        bots->GetBotInfo(id)->WithValue([=](const std::optional<LowQualityBotProfileProvider::BotInfo> &bot) {
            name.Show("Name: " + (bot ? bot->BotName : "bot not found"));
            picture.Show(bot ? bot->Sprite : nullptr);
        });
    };
    auto *const bots = FindFeature<LowQualityBotProfileProvider>();
    if (!bots)
        return;
    bots->GetBotCount()->WithValue([choice, show](int32_t count) {
        // The last position is count - 1, so 12 bots give 0 to 11. Without bots the range is 0 to
        // 0 and the slider can't be used.
        choice.Slider("Bot Id:", [] { return 0; }, show,
                      {.name = "botIndexSlider", .from = 0, .to = double(std::max(0, count - 1)), .usable = [count] {
                           return count > 0;
                       }});
        // Fills the rows before the slider is first moved. For an empty list this shows "bot not
        // found".
        show(0);
    });
}

}
