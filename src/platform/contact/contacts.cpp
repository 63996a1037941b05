#include "platform/contact/contacts.h"

void Contacts::Meet() {}
