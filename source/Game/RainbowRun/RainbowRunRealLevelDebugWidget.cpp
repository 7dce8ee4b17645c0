/*
 * Shows its label only while the debug tools are enabled, and fills it with the number found in
 * the name of the level definition that belongs to the unlocked level. Everything is read once in
 * Bind, so the text changes only when the widget is bound again.
 */
#include "Game/Debug/IDebugService.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Levels/Sources/WorldLevels.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// For testers: shows the id of the rainbow run's next level, which the level's number doesn't tell.
class RainbowRunRealLevelDebugWidget final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override {
        const Norvex::ServiceRef<IDebugService> tools;
        const bool isShown = tools && tools->Enabled();
        label->Host()->SetActive(isShown);
        const WorldLevels *const levels = isShown ? WorldLevels::Current() : nullptr;
        const int32_t next = levels ? Norvex::ServiceRef<ILevelProgressionManager>()->UnlockedLevel() : 0;
        // If there is no definition for the level, the label keeps the text that it had.
        if (const LevelDefinition *const level = levels ? levels->GetLevelDefinition(next) : nullptr)
            label->SetText("ID: " + FirstNumber(level->Name()));
    }
    void Unbind() override {}

    static void Describe(TypeDescription<RainbowRunRealLevelDebugWidget> type) {
        type.Base<AbstractBindableComponent>().Fields<&RainbowRunRealLevelDebugWidget::label>();
    }

private:
    // The first number in the name, with its leading zeros.
    static std::string FirstNumber(std::string_view name) {
        constexpr std::string_view digits = "0123456789";
        // "map_0042_b" gives start 4 and end 8, so "0042". In a name without digits both searches
        // find nothing, min turns both results into the name's length, and the text is empty.
        const size_t start = std::min(name.find_first_of(digits), name.size());
        const size_t end = std::min(name.find_first_not_of(digits, start), name.size());
        return std::string(name.substr(start, end - start));
    }

    Ref<Label> label;
};
DESCRIBED_TYPE(RainbowRunRealLevelDebugWidget, "Tarrowby.RainbowRunRealLevelDebugWidget")

}
