-- The tables that the sample objects read. Rows come from data.sql.

CREATE TABLE department (
    dept_id     INTEGER      NOT NULL PRIMARY KEY,
    dept_name   VARCHAR(40)  NOT NULL,
    manager_id  INTEGER      REFERENCES employee (emp_id) DEFERRABLE INITIALLY DEFERRED,
    location    VARCHAR(40)  NOT NULL
);

CREATE TABLE employee (
    emp_id      INTEGER       NOT NULL PRIMARY KEY,
    emp_name    VARCHAR(50)   NOT NULL,
    status      CHAR(1)       NOT NULL DEFAULT 'A' CHECK (status IN ('A', 'T')),
    salary      DECIMAL(10,2) NOT NULL,
    dept_id     INTEGER       NOT NULL REFERENCES department (dept_id),
    hire_date   DATE          NOT NULL,
    sex         CHAR(1)       CHECK (sex IN ('F', 'M')),
    photo_file  VARCHAR(80),
    notes       TEXT
);

CREATE TABLE customer (
    customer_id    INTEGER      NOT NULL PRIMARY KEY,
    customer_name  VARCHAR(50)  NOT NULL,
    city           VARCHAR(40)  NOT NULL,
    country        VARCHAR(40)  NOT NULL,
    phone          VARCHAR(24)
);

CREATE TABLE product (
    product_id    INTEGER       NOT NULL PRIMARY KEY,
    product_name  VARCHAR(50)   NOT NULL,
    category      VARCHAR(30)   NOT NULL,
    unit_price    DECIMAL(10,2) NOT NULL
);

CREATE TABLE sales_order (
    order_id     INTEGER  NOT NULL PRIMARY KEY,
    customer_id  INTEGER  NOT NULL REFERENCES customer (customer_id),
    order_date   DATE     NOT NULL,
    emp_id       INTEGER  NOT NULL REFERENCES employee (emp_id),
    status       CHAR(1)  NOT NULL CHECK (status IN ('O', 'S', 'C')),
    delivery_note  BLOB
);

CREATE TABLE sales_order_item (
    order_id    INTEGER       NOT NULL REFERENCES sales_order (order_id),
    line_no     INTEGER       NOT NULL,
    product_id  INTEGER       NOT NULL REFERENCES product (product_id),
    quantity    INTEGER       NOT NULL,
    unit_price  DECIMAL(10,2) NOT NULL,
    PRIMARY KEY (order_id, line_no)
);
