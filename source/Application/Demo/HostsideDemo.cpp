/*
 * Runs a small bakery: a list of recipes built from a table, and a tray whose pastries hop one
 * after another without end. OnCreated records where the pastries stand and adds the rows, then
 * OnStart lays out the screen and starts the routine that calls Bake. A call of Bake from outside
 * advances the same counter as the routine, so the turns stay in order. The layout is worked out
 * again whenever the rectangle changes its size.
 */
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Sound/AudioSource.h"
#include "Hostside/Text/Label.h"

#include <vector>

namespace Tarrowby {

namespace {

// The views point into string literals, which last as long as the program. The picture is a path
// below "pictures/", and the stars say how many star sprites the row shows.
struct Recipe {
    std::string_view picture;
    std::string_view name;
    int price;
    int stars;
};

constexpr Recipe recipes[] = {
    {"pieces/strawberry-tart", "Strawberry tart", 40, 3},
    {"pieces/blueberry-muffin", "Blueberry muffin", 25, 3},
    {"pieces/lemon-macaron", "Lemon macaron", 30, 2},
    {"pieces/pistachio-eclair", "Pistachio éclair", 45, 3},
    {"pieces/apricot-croissant", "Apricot croissant", 20, 2},
    {"pieces/plum-cupcake", "Plum cupcake", 35, 3},
    {"pieces/rainbow", "Sprinkled doughnut", 60, 1},
    {"blockers/cookie", "Smiling cookie", 15, 3},
    {"blockers/jam-jar-2", "Jar of jam", 50, 2},
    {"blockers/honey-2", "Honey slice", 35, 1},
    {"blockers/sugar-2", "Sugar square", 10, 2},
    {"blockers/ice-2", "Iced dream", 80, 1},
};

}

// Brings the scene demos/hostside to life: the pastries on the tray hop in turn, each with stars and a note, and sooner
// when the player asks for it. The bakery stands above the recipes on an upright screen, beside them on a wide one.
class HostsideDemo final : public RectComponent {
public:
    void Bake() {
        const Transform &place = *tray->GetTransform();
        // The counter wraps around the tray: with six pastries, the seventh call takes the first
        // again. The tray must have at least one child, or there is nothing to divide by.
        Transform *pastry = place.Child(next % place.ChildCount());
        next += 1;
        // It may still be in the air.
        KillTweens(pastry);
        // A hop cut short leaves the pastry off its place, and the jump below takes the current
        // position as its goal. Without this reset it would land in the air and drift further each
        // time. The index fits because OnCreated stored the places in the order of the children,
        // which must not change afterwards.
        pastry->SetLocalPosition(places[size_t(pastry->SiblingIndex())]);
        // Squash, jump with a stretch during its first 0.2 seconds, squash on landing, then settle
        // at a scale of 1.15. The joined step runs beside the jump, so the whole takes 0.1 + 0.45
        // + 0.06 + 0.12 = 0.73 seconds.
        TweenSequence()
            .Append(TweenStep::Scale(pastry, {1.3f, 0.95f, 1}, 0.1f))
            .Append(TweenStep::JumpLocal(pastry, pastry->LocalPosition(), 1.1f, 1, 0.45f).SetEase(EaseKind::Linear))
            .Join(TweenStep::Scale(pastry, {1.08f, 1.24f, 1}, 0.2f))
            .Append(TweenStep::Scale(pastry, {1.3f, 0.98f, 1}, 0.06f))
            .Append(TweenStep::Scale(pastry, {1.15f, 1.15f, 1}, 0.12f));
        stars->GetTransform()->SetPosition(pastry->Position());
        stars->Emit(10);
        // The counter has already moved on, so the first hop plays match-2, the seventh match-8
        // and the eighth match-1.
        const std::string note = Format("sounds/match-{0}", next % 8 + 1);
        GetComponent<AudioSource>()->PlayOneShot(ContentLoader::Current().Load<AudioClip>(note).Get());
    }

    static void Describe(TypeDescription<HostsideDemo> type) {
        type.Base<RectComponent>()
            .Fields<&HostsideDemo::camera, &HostsideDemo::show, &HostsideDemo::panel, &HostsideDemo::rim,
                    &HostsideDemo::tray, &HostsideDemo::stars, &HostsideDemo::row, &HostsideDemo::rows>()
            .Methods<&HostsideDemo::Bake>();
    }

protected:
    void OnCreated() override {
        // Must happen before the first Bake, which looks its pastry's place up here.
        for (const Transform *pastry : tray->GetTransform()->Children())
            places.push_back(pastry->LocalPosition());
        for (const Recipe &recipe : recipes)
            AddRow(recipe);
        // It hides the hard edge of the mask.
        std::vector<Vector3> circle;
        // Makes 72 points, from 0 to 355 degrees; one at 360 would repeat the first.
        for (float angle = 0; angle < 360; angle += 5)
            circle.push_back(Quaternion::Euler(0, 0, angle) * Vector3(1.345f, 0, 0));
        rim->SetPositions(std::move(circle));
    }
    void OnStart() override {
        Compose();
        StartRoutine(BakeAllDay());
    }
    void OnRectSizeChanged() override { Compose(); }

private:
    // The template needs children named "Picture" and "Text". The size tag opened after the price
    // shrinks the stars on the second line and is closed once they are all added: the lemon
    // macaron gets 30 beside the coin and two stars below.
    void AddRow(const Recipe &recipe) const {
        const Transform &added = *Instantiate(row, rows.Get())->GetTransform();
        const Ref<Sprite> picture = ContentLoader::Current().Load<Sprite>(Format("pictures/{0}", recipe.picture));
        added.Find("Picture")->GetComponent<Image>()->SetSprite(picture.Get());
        std::string text = Format("<b>{0}</b>  <sprite name=\"coin\"> {1}\n<size=80%>", recipe.name, recipe.price);
        for (int star = 0; star < recipe.stars; ++star)
            text += "<sprite name=\"star-on\">";
        added.Find("Text")->GetComponent<Label>()->SetText(text + "</size>");
    }

    // The parts of the screen for the bakery and for the recipes, and the camera so that the bakery fills its own.
    void Compose() {
        const Vector2 size = GetRectTransform()->Size();
        const bool isWide = size.x > size.y;
        // The two parts always add up to the whole screen, 0.58 for the bakery and 0.42 for the
        // recipes. A square screen counts as upright.
        const Rect bakery = isWide ? Rect(0, 0, 0.58f, 1) : Rect(0, 0.42f, 1, 0.58f);
        const Rect rest = isWide ? Rect(0.58f, 0, 0.42f, 1) : Rect(0, 0, 1, 0.42f);
        const auto cover = [](const Ref<RectTransform> &rect, const Rect &part) {
            rect->Stretch();
            rect->SetAnchorMin(part.Min());
            rect->SetAnchorMax(part.Max());
        };
        cover(show, bakery);
        cover(panel, rest);

        constexpr Vector2 bakerySize(7.4f, 8.2f);
        const float aspect = camera->Aspect();
        // The height of the whole view, in units, at which the bakery fits into its part both
        // ways. Upright with an aspect of 0.5, the height asks for 8.2 / 0.58 = 14.1 and the width
        // for 7.4 / 0.5 = 14.8; the larger wins.
        const float height = std::max(bakerySize.y / bakery.height, bakerySize.x / (bakery.width * aspect));
        // Moves the camera away from the bakery's part so that the world's origin appears in the
        // middle of it. In the same example that middle is at 0.71 of the height, so the camera
        // goes to y = (0.5 - 0.71) * 14.8, about -3.1.
        const Vector2 beside = (Vector2(0.5f, 0.5f) - bakery.Center()) * Vector2(height * aspect, height);
        camera->SetOrthographicSize(height / 2);
        camera->GetTransform()->SetPosition({beside, -10});
    }

    // Bakes before it waits, so the first pastry hops at once. An extra Bake by the player doesn't
    // restart the wait.
    Routine BakeAllDay() {
        for (;;) {
            Bake();
            co_await WaitForSeconds(0.7f);
        }
    }

    Ref<Camera> camera;
    Ref<RectTransform> show;
    Ref<RectTransform> panel;
    Ref<LineRenderer> rim;
    Ref<SceneObject> tray;
    Ref<ParticleSystem> stars;
    Ref<SceneObject> row;
    Ref<RectTransform> rows;

    // Where the pastries stand on the tray.
    std::vector<Vector3> places;
    // Counts the hops and is never set back; both the pastry and the note are derived from it by
    // remainder.
    int next = 0;
};
DESCRIBED_TYPE(HostsideDemo, "Tarrowby.HostsideDemo")

}
