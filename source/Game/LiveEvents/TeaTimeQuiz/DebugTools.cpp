/*
 * Builds a debug page that plays the quiz without its normal screens. The two number fields write
 * into the widget, and the buttons read them when pressed and pass them to the quiz. The board can
 * also be printed to the console as one line.
 */
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroQuestModels.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Hostside/Frames/Console.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// PrintBoard writes these names through NameOf, so a new state needs an entry here as well.
DESCRIBED_ENUM(VudaveroTaskQuestModel::QuestionState, "Tarrowby.VudaveroTaskQuestModel.QuestionState",
               {"Locked", VudaveroTaskQuestModel::QuestionState::Locked},
               {"Unlocked", VudaveroTaskQuestModel::QuestionState::Unlocked},
               {"Selected", VudaveroTaskQuestModel::QuestionState::Selected},
               {"AnsweredIncorrectly", VudaveroTaskQuestModel::QuestionState::AnsweredIncorrectly},
               {"AnsweredCorrectly", VudaveroTaskQuestModel::QuestionState::AnsweredCorrectly})

// Answers the questions of the quiz's current board. Remembers which question was chosen.
class VudaveroDebugWidget final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<VudaveroDebugWidget> type) { type.Base<AbstractCanvasTool>(); }

private:
    using Quiz = VudaveroTaskQuestModel;

    static void AnswerAllQuestions(Quiz &quiz, bool butOne);
    static void PrintBoard(const Quiz &quiz);

    // Counted from 0.
    int32_t Category = 0;
    int32_t Question = 0;
};
DESCRIBED_TYPE(VudaveroDebugWidget, "Tarrowby.VudaveroDebugWidget")

void VudaveroDebugWidget::BindOrGenerateUI(DebugForm &page) {
    const DebugRow title =
        page.Text([] { return FindFeature<Quiz>() ? "Vudavero!" : "Vudavero! (model unavailable)"; });
    title.Object()->GetComponentInChildren<Label>(true)->SetBold(true);
    const auto quiz = page.First<Quiz>();
    // Looks the quiz up whenever it is asked, instead of keeping a pointer to it.
    const DebugRowOptions options{.from = 0, .usable = [] { return FindFeature<Quiz>() != nullptr; }};
    // Each lambda copies the pointer to the member, because the loop variable is gone once the
    // page is in use. The widget has to outlive the page, since the fields and buttons work on its
    // members.
    for (const auto &[caption, number] : {std::pair("Category", &Category), std::pair("Question", &Question)})
        quiz.Number(
            caption, [number = number](const Quiz &) { return *number; },
            [number = number](const Quiz &, int32_t typed) { *number = typed; }, options);
    const auto buttons = quiz.Flow();
    const auto add = [&](std::string_view caption, auto press) { buttons.Button(caption, press, options); };
    add("Fake Win", &Quiz::DebugFakeWin);
    // Category and Question are read when the button is pressed, so numbers typed after the page
    // was built count.
    add("Choose Question", [this](Quiz &board) { board.ChooseQuestion(Category, Question); });
    add("Answer Correctly", [this](Quiz &board) { board.AnswerQuestion(Category, Question, true); });
    add("Answer Incorrectly", [this](Quiz &board) { board.AnswerQuestion(Category, Question, false); });
    add("Answer All", [](Quiz &board) { AnswerAllQuestions(board, false); });
    add("Answer All But One", [](Quiz &board) { AnswerAllQuestions(board, true); });
    add("Print Board", &PrintBoard);
}

// Answers all questions correctly, or with butOne all but the last. Reads the board's size at each step, since the last
// answer can bring a board of another size.
void VudaveroDebugWidget::AnswerAllQuestions(Quiz &quiz, bool butOne) {
    // With butOne on a board of 3 categories with 4 questions, category 2, question 3 is skipped
    // and the other 11 are answered.
    for (int32_t category = 0; category < quiz.NumCategories(); ++category)
        for (int32_t question = 0; question < quiz.NumQuestionsPerCategory(); ++question)
            if (!butOne || category != quiz.NumCategories() - 1 || question != quiz.NumQuestionsPerCategory() - 1)
                quiz.AnswerQuestion(category, question, true);
}

// A board might print as "Category 1 | Unlocked 100  | AnsweredCorrectly | Reward Points: 100".
void VudaveroDebugWidget::PrintBoard(const Quiz &quiz) {
    std::string line;
    for (int32_t category = 0; category < quiz.NumCategories(); ++category) {
        // Printed from 1, while the Category field counts from 0: "Category 1" here is 0 there.
        line += Format("Category {0} | ", category + 1);
        for (int32_t question = 0; question < quiz.NumQuestionsPerCategory(); ++question) {
            const Quiz::QuestionState state = quiz.GetQuestionState(category, question);
            line += NameOf(state);
            // Shows points only for questions not answered yet. This relies on the enum's order,
            // in which Selected has to come before both answered states.
            if (state <= Quiz::QuestionState::Selected)
                line += Format(" {0} ", quiz.GetQuestionPoints(question));
            line += " | ";
        }
    }
    Console::Log(Format("{0}Reward Points: {1}", line, quiz.RewardPoints()));
}

}
