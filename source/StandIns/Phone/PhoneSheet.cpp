/*
 * Shows dialogs one at a time and hands the index of the chosen button to a callback. Each call of
 * Show makes a view from the template; the first unanswered view in the scenes is shown, and the
 * others wait. Buttons, Escape and Choose all end in Answer, which closes the view, switches on
 * the next one and then calls back. The game gets its focus back once no unanswered view is left,
 * unless the answered sheet keeps it.
 */
#include "StandIns/Phone/PhoneSheet.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

namespace StandIns {

// Shows one sheet. The views of sheets that wait for their turn are switched off.
class PhoneSheetView final : public Component {
public:
    // The order of the scenes and their root objects is the queue; there is no separate list.
    // Answered views are passed over, so that Answer and GiveFocusBack don't find the one that is
    // just closing.
    static PhoneSheetView *First() {
        for (const std::unique_ptr<Scene> &scene : Stage::Current().Scenes()) {
            for (const Transform *root : scene->Roots()) {
                PhoneSheetView *view = root->GetComponent<PhoneSheetView>();
                if (view && !view->isAnswered)
                    return view;
            }
        }
        return nullptr;
    }

    void Fill(PhoneSheet question, Delegate<void(size_t)> callback) {
        sheet = std::move(question);
        onChosen = std::move(callback);
        Host()->SetName(sheet.name);
        // Waiting sheets join the input phase too, which is why OnInput checks whether its object
        // is active.
        FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &PhoneSheetView::OnInput));
        title->SetText(sheet.title);
        text->SetText(sheet.text);
        for (size_t i = 0; i < sheet.choices.size(); ++i) {
            Button *button = Instantiate(choice, choices.Get());
            button->Host()->SetName(sheet.choices[i]);
            // There may be fewer notes than choices: with three choices and one note, only the
            // first button gets a second line.
            const bool hasNote = i < sheet.notes.size() && !sheet.notes[i].empty();
            button->GetComponentInChildren<Label>(true)->SetText(
                hasNote ? Format("{0}\n<size=32><color=#5E6878>{1}</color></size>", sheet.choices[i], sheet.notes[i])
                        : sheet.choices[i]);
            button->Clicked.Add(Action(this, [this, i] { Answer(i); }));
        }
    }

    // Lets Escape choose the last answer if that is a way out. Called before the game learns of a pressed key.
    void OnInput() {
        constexpr std::string_view waysOut[] = {"Cancel", "Close", "Back"};
        // The key is taken only after the first two checks, so a waiting sheet leaves it to the
        // one that is shown. It is taken before the last choice is looked at, so a sheet without a
        // way out keeps it from the game as well. Needs at least one choice. For {"Copy the link",
        // "Cancel"}, Escape answers 1.
        if (Host()->IsActiveSelf() && !isAnswered && Input::Take(KeyCode::Escape) &&
            std::ranges::count(waysOut, sheet.choices.back()) > 0)
            Answer(sheet.choices.size() - 1);
    }

    void Answer(size_t chosen) {
        // A second answer, such as that of a double tap, ends here, so the callback runs at most
        // once.
        if (std::exchange(isAnswered, true))
            return;
        Host()->SetActive(false);
        Destroy(Host());
        // Done before the callback, so that a sheet which the callback shows lines up behind those
        // already waiting.
        if (PhoneSheetView *next = First())
            next->Host()->SetActive(true);
        onChosen(chosen);
        // Comes after the callback: if that has shown another sheet, GiveFocusBack finds it and
        // leaves the focus away.
        if (!sheet.keepsFocus)
            GiveFocusBack();
    }

    static void Describe(TypeDescription<PhoneSheetView> type) {
        type.Base<Component>()
            .Field<&PhoneSheetView::title>("title")
            .Field<&PhoneSheetView::text>("text")
            .Field<&PhoneSheetView::choices>("choices")
            .Field<&PhoneSheetView::choice>("choice");
    }

    PhoneSheet sheet;

private:
    // Takes the focus from the game in each frame, since its window may have got it back.
    void OnUpdate() override {
        if (!isAnswered)
            Stage::Current().SetFocused(false);
    }
    void OnDestroyed() override {
        // True only for a sheet that goes away without an answer, for example with its scene. Its
        // callback isn't called. After an answer, Answer has already decided about the focus.
        if (!std::exchange(isAnswered, true))
            GiveFocusBack();
    }
    static void GiveFocusBack() {
        if (!First())
            Stage::Current().SetFocused(true);
    }

    Ref<Label> title;
    Ref<Label> text;
    Ref<Transform> choices;
    Ref<Button> choice;
    Delegate<void(size_t)> onChosen;
    bool isAnswered = false;
};
DESCRIBED_TYPE(PhoneSheetView, "StandIns.PhoneSheetView")

void PhoneSheet::Show(PhoneSheet sheet, Delegate<void(size_t)> onChosen) {
    const auto model = ContentLoader::Current().Load<Template>("phone/Sheet");
    auto *view = Instantiate(Require(model, "phone/Sheet").Root())->GetComponent<PhoneSheetView>();
    view->Fill(std::move(sheet), std::move(onChosen));
    // The new view is among those that First looks through, so it is switched on only if no
    // unanswered sheet comes before it.
    view->Host()->SetActive(PhoneSheetView::First() == view);
}

std::string PhoneSheet::Shown() {
    const PhoneSheetView *view = PhoneSheetView::First();
    return view ? view->sheet.name : "";
}

bool PhoneSheet::Choose(std::string_view choice) {
    PhoneSheetView *view = PhoneSheetView::First();
    if (!view)
        return false;
    const std::vector<std::string> &choices = view->sheet.choices;
    // An unknown text gives the number of choices, for example 2 for a sheet with two. The text is
    // compared without the note, and of equal choices the first one counts.
    const size_t chosen = std::ranges::find(choices, choice) - choices.begin();
    if (chosen == choices.size())
        return false;
    view->Answer(chosen);
    return true;
}

}
