/*
 * Fills a welcome tile with the race's title, timer, background and themed picture. The title,
 * background and timer fall back to the base class when the model is missing or of another type.
 */
#include "Game/LiveEvents/DadavUvori/IDadavUvoriQuestModel.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/ThemedImage.h"
#include "Game/Welcome/WelcomeEventItem.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The tile of the doughnut race on the welcome screen.
class DadavUvoriWelcomeEventItem final : public WelcomeEventItem {
    using Self = DadavUvoriWelcomeEventItem;

public:
    void Bind() override {
        WelcomeEventItem::Bind();
        // The theme comes through a callback and may be null, in which case a null sprite is
        // bound. The lambda uses the tile's members, so it must not run after the tile is gone;
        // `this` is passed along with it.
        if (Race())
            Race()->BindThemeData({this, [this](DadavUvoriThemeData *theme) {
                                       themedBackground.BindSprite(theme ? theme->topBackingSprite.Get() : nullptr);
                                   }});
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeEventItem>().Fields<&Self::backgroundSprites, &Self::themedBackground>();
    }

private:
    IDadavUvoriQuestModel *Race() const { return ModelAs<IDadavUvoriQuestModel>(); }

    void BindTitleText() override {
        if (Race())
            ShowText(eventTitle, Race()->TitleText());
        else
            WelcomeEventItem::BindTitleText();
    }
    void BindBackgroundSprite() override {
        if (!Race())
            return WelcomeEventItem::BindBackgroundSprite();
        Switch(backgroundImage, true);
        // The image is optional, so it is tested before the sprite for the current task is set.
        if (backgroundImage)
            backgroundImage->SetSprite(Race()->GetDataFromTaskIndex(backgroundSprites).Get());
    }
    void UpdateTimerOnSecond() override {
        // The race supplies its own finished text, which replaces the base class's timer.
        if (Race())
            ShowText(eventTimer, Race()->TimerText());
        else
            WelcomeEventItem::UpdateTimerOnSecond();
    }

    // One for each task.
    std::vector<Ref<Sprite>> backgroundSprites;
    // A picture that the season may lay over the background.
    ThemedImage themedBackground;
};
DESCRIBED_TYPE(DadavUvoriWelcomeEventItem, "Tarrowby.DadavUvoriWelcomeEventItem")

}
