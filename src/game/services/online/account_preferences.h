#pragma once

#include <string>

// What the preferences hold for the player's account on one server: its letters, its league seasons, the gifts that are
// still due and the players it has blocked. While the game is logged in to another account, they are put away; only the
// blocked players stay if that is on the same server.
//
// A key names an account as "<the server's verified name>/<the service's identity>/<account id>". Any server can claim
// the last two.
class AccountPreferences {
public:
    // Whether a stored key names this account. Those of older games lack the first part, or the first two, so they match
    // whoever claims the rest; store the current key in their place.
    static bool IsSameAccount(const std::string& stored, const std::string& current);

    // For a login to another account than the previous one. Both are keys.
    static void Switch(const std::string& previous, const std::string& current);
    // Takes over what older games have put away.
    static void Migrate();
};
