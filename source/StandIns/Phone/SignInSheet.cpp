/*
 * Offers made-up people as the buttons of a sheet and keeps the chosen account in the phone's
 * storage, in a file for each provider. Ask writes that file, Remembered looks its account up
 * among the present people, and Forget deletes it.
 */
#include "StandIns/Phone/SignInSheet.h"

#include "StandIns/Backend/Accounts/Tokens.h"
#include "StandIns/Phone/PhoneSheet.h"
#include "StandIns/Phone/PhoneStorage.h"
#include "StandIns/Phone/SlowAnswers.h"

#include "Foundation/Files.h"
#include "Foundation/Format.h"

namespace StandIns {

static std::string ChoiceFile(std::string_view provider) { return Format("signIn-{0}", provider); }

void SignInSheet::Ask(Delegate<void(const Choice &)> callback) const {
    const std::vector<People::Person> people = People::File::OnPhone().signIns;
    PhoneSheet sheet{"SignInSheet", std::string(title), "These people are made up. Who do you want to be?"};
    for (const People::Person &person : people)
        sheet.choices.push_back(person.name);
    sheet.choices.push_back("Cancel");
    // The people are copied, so the indices still fit the buttons when the answer comes. The
    // provider is only a view, whose text must outlive the sheet. Cancel comes last: with three
    // people, 0 to 2 are people and 3 is Cancel.
    PhoneSheet::Show(sheet, [provider = provider, people, callback](size_t choice) {
        if (choice == people.size())
            return SlowAnswers::Send("sign-in", [callback] { callback(std::nullopt); });
        try {
            // Stored before the answer is sent, so the callback finds the new choice in
            // Remembered.
            PhoneStorage::Write(ChoiceFile(provider), {{"account", people[choice].account}});
        } catch (const FileError &) {
            // The choice can't be stored, so it only holds until the game ends.
        }
        SlowAnswers::Send("sign-in", [callback, person = people[choice]] { callback(person); });
    });
}

SignInSheet::Choice SignInSheet::Remembered() const {
    const Dictionary choice = PhoneStorage::Read(ChoiceFile(provider));
    if (!choice.Has("account"))
        return std::nullopt;
    for (const People::Person &person : People::File::OnPhone().signIns)
        if (choice["account"] == Value(person.account))
            return person;
    // The stored account is no longer among the people, which counts as no choice.
    return std::nullopt;
}

void SignInSheet::Forget() const {
    std::error_code ignored;
    std::filesystem::remove(PhoneStorage::Folder() / (ChoiceFile(provider) + ".json"), ignored);
}

std::string SignInSheet::TokenOf(const People::Person &person) const {
    return ProviderToken(provider, person.account, DateTime::UtcNow() + TimeSpan::FromDays(365));
}

}
