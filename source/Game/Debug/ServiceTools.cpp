#include "Game/Bots/LowQualityBotProfileProvider.h"
#include "Game/Launch/PrivacyConsentController.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Native/KvUsercentrics.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Hostside/Device/SystemMemory.h"

// Tools that show what a single service does, or try it out.
namespace Tarrowby {

using namespace Norvex;

MENU_TOOL(BlockadeWidget, "Blockades") {
    page.Text("The BlockadeService allows us to prevent certain actions (typically input) by registering and checking "
              "tokens of varying types.");
    page.Text("Active Blockade Tokens:");
    const auto *const blockades = FindFeature<BlockadeService>();
    const auto tokens = blockades ? blockades->GetActiveTokenInfo() : std::map<std::string, std::string>();
    for (const auto &[mask, owner] : tokens)
        page.Text(mask + " (" + owner + ")");
    if (tokens.empty())
        page.Text("No active blockade tokens present.");
}

MENU_TOOL(BotProfileProviderWidget, "Bots") {
    const DebugForm choice = page.Row();
    const DebugRow name = page.Text("Name: ", {.name = "botName"});
    const DebugRow picture = page.Picture({.name = "botImage"});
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
        choice.Slider("Bot Id:", [] { return 0; }, show,
                      {.name = "botIndexSlider", .from = 0, .to = double(std::max(0, count - 1)), .usable = [count] {
                           return count > 0;
                       }});
        show(0);
    });
}

MENU_TOOL(CmpWidget, "Default/PrivacyTools") {
    page.Button("Force Device into CMP Region", &KvUsercentrics::ForceCmpRegion);
    page.Button("Show CMP First Layer", &PrivacyConsentController::Execute);
    page.Button("Show CMP Second Layer", &KvUsercentrics::ShowSettings);
}

MENU_TOOL(DisplayStatusWidget, "UI") {
    const auto *const popups = FindFeature<IPopupService>();
    const std::shared_ptr<PopupConfig> config = popups ? popups->CurrentPopupConfig() : nullptr;
    page.Text("Current popup config: " + (config ? std::string(Type::OfObject(*config).Name()) : ""));
    page.Text("View stack:");
    const auto *const screens = FindFeature<IUserInterfaceService>();
    if (!screens)
        return;
    for (const Ref<CanvasView> &view : screens->CurrentViewStack())
        if (view)
            page.Text(
                Format("        {0}: {1}", view->Host()->Name(), view->ViewConfig() ? view->ViewConfig()->type : 0));
}

MENU_TOOL(HapticsWidget, "Haptics") {
    const auto settings = page.AddChildBox("Settings").First<VibrationService>();
    settings.Switch("Advanced Haptics", &VibrationService::AdvancedHaptics, &VibrationService::EnableAdvancedHaptics);
    settings.Switch("UI Interaction Haptics", &VibrationService::UIHaptics, &VibrationService::EnableUIHaptics);
    const auto fallbacks = page.AddChildBox("Fallbacks");
    fallbacks.Button("Vibrate", &Haptics::FallbackVibrate);
    fallbacks.Button("Nope", &Haptics::FallbackVibrateNope);
    fallbacks.Button("Peek", &Haptics::FallbackVibratePeek);
    fallbacks.Button("Pop", &Haptics::FallbackVibratePop);
}

// Content stays loaded, as nobody knows what is unused, so both do the same.
MENU_TOOL(MemoryProfilingWidget, "Memory Profiling") {
    page.Button("Unload Unused Assets", &SystemMemory::ReturnFree);
    page.Button("GC Collect", &SystemMemory::ReturnFree);
}

}
