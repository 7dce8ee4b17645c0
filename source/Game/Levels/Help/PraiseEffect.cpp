#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasEffect.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// A few words of praise, kept inside the screen. The effect's type chooses their text and colour, so one template
// serves all.
class PraiseEffect final : public Norvex::CanvasEffect {
public:
    void SetType(int32_t type) override {
        CanvasEffect::SetType(type);
        const auto message = std::ranges::find(messages, type, &Message::id);
        if (message == messages.end())
            return;
        label->SetText(Norvex::Services::Translation()->Translate(message->text));
        label->SetColor(message->color);
        KeepOnScreen();
    }

    static void Describe(TypeDescription<PraiseEffect> type) {
        type.Base<CanvasEffect>()
            .Fields<&PraiseEffect::label, &PraiseEffect::margin, &PraiseEffect::rise, &PraiseEffect::messages>();
    }

private:
    struct Message {
        int32_t id = 0;
        std::string text;
        Color color = Color::White;

        static void Describe(TypeDescription<Message> type) {
            type.Fields<&Message::id, &Message::text, &Message::color>();
        }
    };

    void KeepOnScreen() const {
        RectTransform &place = RequireRect(*Host());
        const Vector2 half = label->PreferredSize() * place.LocalScale().XY() / 2 + Vector2::One * margin;
        const Vector2 room = Math::Max(place.ParentRect()->Size() / 2 - half, Vector2::Zero);
        const Vector2 position = place.AnchoredPosition();
        place.SetAnchoredPosition({std::clamp(position.x, -room.x, room.x),
                                   std::clamp(position.y, -room.y, std::max(room.y - rise, -room.y))});
    }

    Ref<Label> label;
    // Between the words and the edge of the screen.
    float margin = 0;
    // How far the words go up.
    float rise = 0;
    std::vector<Message> messages;
};
DESCRIBED_TYPE(PraiseEffect, "Tarrowby.PraiseEffect")

}
