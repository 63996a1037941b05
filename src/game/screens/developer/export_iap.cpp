/*
 * Builds store catalogues in memory and writes them as JSON, along two separate paths. Load fills
 * dataIap from the id list in txtIAP, SetTittle derives texts from the ids, and Export capitalizes
 * those texts and writes the new file. Load2 reads the existing file into dataIapReal, AddProduct
 * appends to it, and Export2 writes it back to the same place. Load discards earlier titles, so
 * SetTittle has to follow it.
 */
#include "game/screens/developer/export_iap.h"

#include "game/data/config/rows.h"
#include "platform/io/files.h"

namespace IAP1 {

namespace {

std::string NewFile() { return DataFolder() + "/Resources/IAPProductCatalog.json"; }
std::string ExistingFile() { return DataFolder() + "/Resources/Txt.json"; }

// Logs an error and returns nullopt if the text isn't such a record.
template <class Document>
std::optional<Document> Read(const std::string& text, const std::string& source) {
    try {
        if (Document document; ReadRecord(Json::Parse(text), document, source)) return document;
    } catch (const DataError& error) {
        LogError(source + ": " + error.what());
    }
    return {};
}

void Write(const std::string& file, RootObject& catalogue) {
    constexpr double tolerance = 1e-6;   // 19.99 * 100 is slightly below 1999
    for (Product& product : catalogue.products) {
        // `data` is derived anew from `num` on each write: 19.99 becomes 1999 hundredths, stored
        // as {1999, 0, 0, twoDecimals}. A product without a googlePrice is skipped.
        if (auto& price = product.googlePrice)
            price->data = {static_cast<int>(price->num * 100 + tolerance), 0, 0, GooglePrice::twoDecimals};
    }
    WriteFile(file, WriteRecord(catalogue).Write(true));
}

void Capitalize(std::string& text) {
    // std::toupper is undefined for negative values, which a plain char can hold, hence the cast.
    if (!text.empty()) text[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(text[0])));
}

}   // namespace

void ExportIAP::Load() {
    std::optional<IAPInfos> list = Read<IAPInfos>(txtIAP, "txtIAP");
    // A failed read keeps the catalogue that was there.
    if (!list) return;
    dataIap = {};
    for (const IAPInfo& info : list->listIAP)
        dataIap.products.push_back({.id = info.id, .type = static_cast<int>(info.type), .googlePrice = GooglePrice{}});
}

void ExportIAP::SetTittle() {
    for (Product& product : dataIap.products) {
        std::string title = product.id;
        // "gem_pack_1" becomes "gem pack 1" here and "Gem pack 1" in Export.
        std::ranges::replace(title, '_', ' ');
        product.defaultDescription.title = product.defaultDescription.description = title;
    }
}

void ExportIAP::Export() {
    for (Product& product : dataIap.products) {
        Capitalize(product.defaultDescription.title);
        Capitalize(product.defaultDescription.description);
    }
    Write(NewFile(), dataIap);
}

void ExportIAP::Load2() {
    if (auto stored = Read<RootObject>(ReadFile(ExistingFile()).value_or(""), ExistingFile())) dataIapReal = *stored;
}

void ExportIAP::AddProduct(const std::string& id) {
    // An id that is already listed keeps its product unchanged.
    if (!FindRow(dataIapReal.products, &Product::id, id)) dataIapReal.products.push_back({.id = id});
}

void ExportIAP::Export2() { Write(ExistingFile(), dataIapReal); }

COMPONENT(ExportIAP)

}   // namespace IAP1
