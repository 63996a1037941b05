#pragma once

#include <optional>

#include "game/core/singleton.h"
#include "game/data/config/product_config.h"

// The catalogue file that a store's publishing tools import, and the developer's tool that writes it.
namespace IAP1 {

struct IAPInfo {
    std::string id;
    ProductType type = ProductType::Consumable;
    RECORD(id, type)
};

struct IAPInfos {
    std::vector<IAPInfo> listIAP;
    RECORD(listIAP)
};

// `data` holds `num` as a decimal: the low, middle and high word of its digits, then flags.
struct GooglePrice {
    static constexpr int twoDecimals = 0x20000;

    std::vector<int> data{0, 0, 0, twoDecimals};
    double num = 0;
    RECORD(data, num)
};

struct UdpPrice {
    std::vector<int> data;
    double num = 0;
    RECORD(data, num)
};

struct DefaultDescription {
    int googleLocale = 4;
    std::string title, description;
    RECORD(googleLocale, title, description)
};

struct Product {
    std::string id;
    int type = 0;
    std::vector<Json> storeIDs;
    DefaultDescription defaultDescription;
    std::string screenshotPath;
    int applePriceTier = 0, xiaomiPriceTier = 0;
    std::optional<GooglePrice> googlePrice;
    std::string pricingTemplateID;
    std::vector<Json> descriptions;
    UdpPrice udpPrice;
    std::vector<Json> payouts;
    RECORD(id, type, storeIDs, defaultDescription, screenshotPath, applePriceTier, xiaomiPriceTier, googlePrice,
           pricingTemplateID, descriptions, udpPrice, payouts)
};

struct RootObject {
    std::string appleSKU, appleTeamID;
    bool enableCodelessAutoInitialization = false;
    std::vector<Product> products;
    RECORD(appleSKU, appleTeamID, enableCodelessAutoInitialization, products)
};

// Works on two catalogues: a new one made from a list of ids, and an existing one. Their files are in the data folder.
class ExportIAP : public SceneSingleton<ExportIAP> {
public:
    void Load();
    void SetTittle();   // names each new product after its id
    void Export();

    void Load2();
    void AddProduct(const std::string& id);
    void Export2();

    void OnCreate() override { KeepFirstInstance(); }

    std::string txtIAP;   // the list of ids, as the JSON of IAPInfos
    RootObject dataIap, dataIapReal;

    METHODS(Load, SetTittle, Export, Load2, Export2)
    PROPERTIES(SceneSingleton, txtIAP)
};

}   // namespace IAP1
