#pragma once

#include "backend/database.h"
#include "backend/protocol.h"

namespace backend {

struct Season {
    int number;
    int64_t end;   // UTC seconds
};

// What the operator sets. Resources/Service/published.json shows the format.
struct Published {
    struct Mail {
        std::string id, text;
        std::string to;   // an account; empty for all
        RECORD(id, text, to)
    };
    struct Calendar {
        int number = 0;
        std::string firstDay;   // "2026-12-07"
        int days = 0;
        RECORD(number, firstDay, days)
    };
    struct ComputerPilot {
        std::string id, name, avatar, country;
        int strength = 0;   // percent
        RECORD(id, name, avatar, country, strength)
    };
    struct League {
        int largestStake = 0;   // points
        std::vector<ComputerPilot> computerPilots;
        RECORD(largestStake, computerPilots)
    };

    std::map<std::string, std::string> titleData, giftCodes;
    std::vector<Mail> mail;
    std::map<std::string, engine::Json> remoteSettings;
    Calendar season;
    League league;
    RECORD(titleData, giftCodes, mail, remoteSettings, season, league)

    // Throws DataError, which lists every mistake after the name `source`.
    static Published Read(const engine::Json& document, const std::string& source);

    // Before its first day, the first season has begun already.
    Season SeasonAt(int64_t time) const;
    const ComputerPilot* FindComputerPilot(std::string_view id) const;
    // The remote settings as games get them: values that aren't strings become JSON text.
    std::map<std::string, std::string> RemoteValues() const;
};

// Stores it whole or not at all; every server applies it from its next call.
void Publish(Database& database, const Published& published);
bool HasPublished(Database& database);

}   // namespace backend
