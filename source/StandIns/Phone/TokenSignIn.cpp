/*
 * Answers a Google sign-in from a sheet: the chosen account goes to the listener with its token
 * and name, a dismissed sheet as an error text with empty fields.
 */
#include "StandIns/Phone/SignInSheet.h"

#include "Engine/Native/SignInPlugins.h"
#include "Foundation/Describe.h"

namespace StandIns {

class TokenSignIn final : public Norvex::IGoogleSignInPlugin {
public:
    bool initialize(const std::string &) override { return true; }

    void signIn(std::shared_ptr<Norvex::IGoogleSignInListener> listener) override {
        static constexpr SignInSheet sheet{"googleSignIn", "Sign in with an account"};
        // The sheet is static, so the callback can use it uncaptured after signIn has returned.
        sheet.Ask([listener](const SignInSheet::Choice &person) {
            if (person)
                listener->onLogin("", person->account, sheet.TokenOf(*person), "", "", person->name);
            else
                listener->onLogin("The sign-in was cancelled", "", "", "", "", "");
        });
    }

    static void Describe(TypeDescription<TokenSignIn> type) { type.Interface<IGoogleSignInPlugin>(); }
};
DESCRIBED_TYPE(TokenSignIn, Norvex::IGoogleSignInPlugin::ClassName)

}
