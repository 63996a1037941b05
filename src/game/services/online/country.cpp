#include "game/services/online/country.h"

#include "platform/net/web.h"

std::string CountryText(Country country) { return country == Country::NONE ? "" : std::string(EnumName(country)); }

Country ParseCountry(std::string_view code) { return EnumValue<Country>(code).value_or(Country::NONE); }

Coroutine LookUpCountry(std::string url, std::function<void(Country)> onFound) {
    WebRequest request = Web::Get(url);
    co_await request;
    if (!request.Response().succeeded) co_return;
    Country country = Country::NONE;
    try {
        country = ParseCountry(Json::Parse(request.Response().text)["country"].AsString());
    } catch (const DataError& error) {
        LogDebug(std::string("Ex") + error.what());
    }
    if (country != Country::NONE) onFound(country);
}
