#include "game/screens/settings/create_customer_support.h"

#include "platform/ui/opening.h"

void CreateCustomerSupport::Init() {
    if (m_Transf) m_Transf->Destroy();
    m_Transf = Copy("UI/CustomerSupport/CustomerSupport", Stage::Find("UICanvas"));
}

void CreateCustomerSupport::CloseBoard() {
    if (m_Transf) m_Transf->Get<Opening>()->Remove();
    m_Transf = nullptr;
}
