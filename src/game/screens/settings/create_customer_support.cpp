/*
 * Keeps at most one support panel under the canvas: opening destroys the previous one, and closing
 * forgets it.
 */
#include "game/screens/settings/create_customer_support.h"

#include "platform/ui/popup_transition.h"

void CreateCustomerSupport::Init() {
    if (m_Transf) m_Transf->Destroy();
    m_Transf = Instantiate("UI/CustomerSupport/CustomerSupport", Scene::Find("UICanvas"));
}

void CreateCustomerSupport::CloseBoard() {
    if (m_Transf) m_Transf->Get<PopupTransition>()->Remove();
    m_Transf = nullptr;
}
