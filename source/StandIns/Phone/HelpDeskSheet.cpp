/*
 * Answers the game's help desk calls with sheets on the phone's screen. The support configuration
 * is turned into lines of text, which travel along while the list of questions and the answers
 * open each other from their callbacks, until the player picks "Close". Deleting an account takes
 * a separate path: a confirmation, then the caller's `unlink`, then a notice that the caller
 * triggers.
 */
#include "Engine/Native/HelpDesk.h"
#include "Foundation/Describe.h"
#include "StandIns/Phone/PhoneSheet.h"

namespace StandIns {

// A help desk without people: it answers a few questions, and for any other one only shows what the game would send
// along.
class HelpDeskSheet final : public Norvex::IHelpDeskPlugin {
public:
    void showFAQs(const Dictionary &config) override { ListQuestions(FieldsIn(config)); }

    void deleteAccount(const std::string &appName, const Unlink &unlink) override {
        PhoneSheet::Show({"AccountDeletion",
                          "Delete your account",
                          "Do you want to give up your account of " + appName + "? This can't be undone.",
                          {"Delete", "Cancel"}},
                         [unlink](size_t choice) {
                             // Choices are numbered in the order of their labels, so 0 is
                             // "Delete". "Cancel" calls nothing, and the caller isn't told of it.
                             if (choice == 0)
                                 unlink([] {
                                     // This notice is handed to `unlink` as its callback, so it
                                     // appears when the caller runs it and not as soon as "Delete"
                                     // is tapped.
                                     PhoneSheet::Show({"AccountDeletionRecorded",
                                                       "Request recorded",
                                                       "There is nobody at this help desk. Your request was only "
                                                       "recorded, and nothing else has been deleted.",
                                                       {"Close"}},
                                                      {});
                                 });
                         });
    }

    static void Describe(TypeDescription<HelpDeskSheet> type) { type.Interface<IHelpDeskPlugin>(); }

private:
    struct Question {
        const char *question;
        const char *answer;
    };
    static constexpr Question questions[] = {
        {"How do I keep my progress?", "Link a sign-in in the settings. Any device on which you sign in goes on from "
                                       "where you are."},
        {"When do I get new hearts?", "One comes back every half hour, until you have them all."},
        {"How do I play without sound?", "The settings have a switch for the music and one for the sounds."},
    };

    // Writes one line per entry of "cifs": {"level": {"value": "12"}} becomes "level: 12" and a
    // line break. Without "cifs" the text is empty. An entry has to be a dictionary with a text
    // under "value".
    static std::string FieldsIn(const Dictionary &config) {
        std::string lines;
        if (config.Has("cifs"))
            for (const auto &[key, field] : config["cifs"].AsDictionary())
                lines += std::string(key) + ": " + std::string(field.AsDictionary()["value"].AsText()) + "\n";
        return lines;
    }

    static void ListQuestions(const std::string &fields) {
        PhoneSheet sheet{"HelpDesk", "How can we help?", "These are the usual questions."};
        for (const Question &question : questions)
            sheet.choices.push_back(question.question);
        // These two must stay behind the questions, because the callback takes a choice as an
        // index into `questions`. With three questions, "Ask something else" is 3 and "Close" is
        // 4, which matches neither branch and so ends the conversation.
        sheet.choices.insert(sheet.choices.end(), {"Ask something else", "Close"});
        PhoneSheet::Show(sheet, [fields](size_t choice) {
            if (choice < std::size(questions))
                Answer(questions[choice].question, questions[choice].answer, fields);
            else if (choice == std::size(questions))
                Answer("Ask something else", "There is nobody at this help desk. It would be told:\n" + fields, fields);
        });
    }

    static void Answer(const std::string &question, const std::string &answer, const std::string &fields) {
        PhoneSheet::Show({"HelpDeskAnswer", question, answer, {"Back"}}, [fields](size_t) { ListQuestions(fields); });
    }
};
DESCRIBED_TYPE(HelpDeskSheet, Norvex::IHelpDeskPlugin::ClassName)

}
